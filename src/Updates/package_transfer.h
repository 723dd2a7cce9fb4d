// Brings one package here over the network: one attempt, which goes on from what earlier ones have left.
//
//     const PackageTransfer transfer = {entry, address, partial, stop, tell_progress};
//     const std::string error = transfer.in_stretches(4);  // or over_one_connection(); empty: it is all there
//
// Runs on a worker thread, and ends as soon as that is to stop. Nothing here looks at the digest.
#pragma once

#include <functional>
#include <stop_token>
#include <string>

#include "src/Updates/partial_download.h"

struct TransferNews {
    i64 fatti = 0;        // bytes of the package that are here
    int connessioni = 0;  // these three only while it comes in stretches
    int tratti = 0;
    i64 ricevuti = 0;  // bytes that have come in this attempt
};

struct PackageTransfer {
    const PackageEntry& entry;
    std::string address;
    const PartialDownload& partial;
    std::stop_token stop;
    std::function<void(const TransferNews& news)> tell;

    // "senza_range": the server doesn't send parts of a file.
    std::string in_stretches(int connections) const;
    std::string over_one_connection() const;
};
