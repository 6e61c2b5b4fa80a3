namespace Lumavo.UI;

/// <summary>What a group still lacks before its tour can start.</summary>
public enum ConnectionStatus { missingGuests = 0, incorrectGuestNumber = 1, guestsNotScanned = 2, allGuestsReady = 3, noGuestsSet = 4, notAllContentDownloaded = 5 }
