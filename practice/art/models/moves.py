"""All moves of people, under the client's names: the weapon, two underscores, and the motion."""
from falling import Falling
from fighting import BareHands, Bow, Charm, Daggers, GreatSword, Sword
from riding import Rider, in_the_saddle
from scenes import Scenes

STYLES = {'general': BareHands, 'onehand_sword': Sword, 'twohand_sword': GreatSword, 'dualhand_sword': Daggers, 'bow': Bow,
          'bell': Charm,
          'fan': Charm, 'horse': Rider}

# All bodies move by a file that they share. This is what each brings along, so that it can also stand alone.
OWN_CLIP = 'general__wait'

MOUNTED_SKILLS = {'horse_skill_wildattack': 'horse__combo_01', 'horse_skill_charge': 'horse__combo_02',
                  'horse_skill_splash': 'horse__combo_03'}

# The client shows the blows of other players without asking what they hold: most hold a sword.
BLOWS_OF_OTHERS = {f'general__combo_0{i}': f'onehand_sword__combo_0{i}' for i in range(1, 5)}

# What shows a skill: skill_cuts, say, by class and the client's word for the skill. Many share a clip.
SKILLS = {
    0: {'cuts': 'samyeon', 'strike': 'palbang daejin noegeom', 'whirl': 'jeongwi', 'cry': 'geomgyeong gihyeol', 'dash': 'gyeoksan',
        'enchant': 'gigongcham', 'ward': 'tanhwan cheongeun', 'bless': 'geompung'},
    1: {'stab': 'amseup gungsin', 'cuts': 'charyun', 'bless': 'eunhyeong', 'enchant': 'sangong', 'vanish': 'seomjeon',
        'rain': 'yeonsa', 'shot': 'gwangyeok hwajo dokgigung seomgwang', 'ward': 'gyeonggong'},
    2: {'cast': 'swaeryeong gongpo mahwan', 'burst': 'yonggwon', 'enchant': 'gwigeom maryeong', 'call': 'jumagap hwayeom',
        'dash': 'muyeong', 'ward': 'pabeop heuksin', 'bless': 'tusok'},
    3: {'cast': 'bipabu boho', 'call': 'yongpa paeryong', 'burst': 'hosin gicheon', 'bless': 'noejeon jeongeop jeungryeok',
        'ward': 'byeorak', 'whirl': 'pokroe', 'cry': 'kwaesok'},
}
# Of some a part comes several times: how often, from when to when.
REPEATED = {'hwajo': (2, .2, .66), 'seomgwang': (3, .2, .66), 'boho': (3, .6, .9)}


def clips_of(rig, woman):
    """All clips by their names, and of each blow how long it takes and when it lands: {mode: {blow: (length, hit)}}."""
    clips, blows = {}, {}
    for mode, style in STYLES.items():
        made = style(rig, woman)
        clips |= {f'{mode}__{name}': clip for name, clip in made.clips.items()}
        blows[mode] = {name: (made.clips[name].length, hit) for name, hit in made.hits.items()}
    clips |= {name: clips[same] for name, same in (MOUNTED_SKILLS | BLOWS_OF_OTHERS).items()}
    scenes = Scenes(rig, woman).clips()
    mounted = {f'horse_{name}': in_the_saddle(rig, clip) for name, clip in scenes.items() if name.startswith('skill_')}
    return clips | Falling(rig, woman).clips() | scenes | mounted, blows


def skill_aliases():
    def entry(clip, word):
        return {'gr2': clip} | ({'loop': REPEATED[word]} if word in REPEATED else {})
    return {job: {word: entry(clip, word) for clip, words in clips.items() for word in words.split()} for job, clips in SKILLS.items()}
