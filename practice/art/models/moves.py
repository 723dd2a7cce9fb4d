"""All moves of people, under the client's names: the weapon, two underscores, and the motion."""
from falling import Falling
from fighting import BareHands, Bow, Charm, Daggers, GreatSword, Sword
from riding import Rider
from scenes import Scenes

STYLES = {'general': BareHands, 'onehand_sword': Sword, 'twohand_sword': GreatSword, 'dualhand_sword': Daggers, 'bow': Bow,
          'bell': Charm,
          'fan': Charm, 'horse': Rider}

# What a body brings along for itself; the rest comes from the file that all bodies share.
OWN_CLIPS = ('intro_wait', 'intro_selected', 'general__wait', 'general__walk', 'general__run', 'general__attack', 'front_damage',
             'dead')

MOUNTED_SKILLS = {'horse_skill_wildattack': 'horse__combo_01', 'horse_skill_charge': 'horse__combo_02',
                  'horse_skill_splash': 'horse__combo_03'}

# The client shows the blows of other players without asking what they hold: most hold a sword.
BLOWS_OF_OTHERS = {f'general__combo_0{i}': f'onehand_sword__combo_0{i}' for i in range(1, 5)}

# Many skills look alike. By class, the client's words for those that share a clip, skill_strike for example.
SKILLS = {
    0: {'strike': 'samyeon tanhwan daejin noegeom', 'whirl': 'palbang gigongcham', 'cast': 'gyeoksan geompung',
        'bless': 'jeongwi geomgyeong gihyeol cheongeun'},
    1: {'strike': 'amseup seomjeon', 'whirl': 'gungsin charyun', 'cast': 'sangong', 'bless': 'eunhyeong gyeonggong',
        'shot': 'yeonsa gwangyeok hwajo dokgigung seomgwang'},
    2: {'whirl': 'yonggwon', 'cast': 'swaeryeong pabeop maryeong hwayeom muyeong tusok mahwan',
        'bless': 'gwigeom gongpo jumagap heuksin'},
    3: {'cast': 'bipabu yongpa paeryong noejeon byeorak pokroe', 'bless': 'hosin boho gicheon jeongeop kwaesok jeungryeok'},
}


def clips_of(rig, woman):
    """All clips by their names, and of each blow how long it takes and when it lands: {mode: {blow: (length, hit)}}."""
    clips, blows = {}, {}
    for mode, style in STYLES.items():
        made = style(rig, woman)
        clips |= {f'{mode}__{name}': clip for name, clip in made.clips.items()}
        blows[mode] = {name: (made.clips[name].length, hit) for name, hit in made.hits.items()}
    clips |= {name: clips[same] for name, same in (MOUNTED_SKILLS | BLOWS_OF_OTHERS).items()}
    return clips | Falling(rig, woman).clips() | Scenes(rig, woman).clips(), blows


def skill_aliases():
    return {job: {word: {'gr2': clip} for clip, words in clips.items() for word in words.split()} for job, clips in SKILLS.items()}
