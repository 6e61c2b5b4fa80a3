/*
 * Builds the outcomes of asset requests: a success marked as coming from the content server, or a
 * failure with status and message, taken from another outcome, an HTTP answer or a name that can't
 * be used.
 */
namespace Lumavo.Network;

/// <summary>Answers to requests for assets of the content server.</summary>
internal static class CmsAnswer
{
    /// <summary>
    /// Source and id are set before fill runs, so fill can read them, and whatever it assigns wins.
    /// </summary>
    public static AssetDownloadResult Result(string id, Action<AssetDownloadResult> fill)
    {
        var result = new AssetDownloadResult { isFromWebCMS = true, address = id };
        fill(result);
        return result;
    }

    public static Outcome<AssetDownloadResult> Failed(UploadDownloadHandlerStatus status, string message) =>
        Outcome<AssetDownloadResult>.Failure(status, message);

    /// <summary>The file came, but holds nothing that can be used.</summary>
    public static Outcome<AssetDownloadResult> Damaged(string file, UploadDownloadHandlerStatus status, string message) =>
        new(status, null, new DamagedFileException(file, message));

    public static Outcome<AssetDownloadResult> Failed(Outcome outcome) => Outcome<AssetDownloadResult>.Failure(outcome);

    /// <summary>
    /// A DataError counts as a full disk here whatever the Status; other failures become
    /// GenericError.
    /// </summary>
    public static Outcome<AssetDownloadResult> Failed(HttpAnswer answer) => Failed(
        answer.Outcome == HttpOutcome.DataError ? UploadDownloadHandlerStatus.OutOfDiskSpace : UploadDownloadHandlerStatus.GenericError,
        answer.Error ?? "Could not download file");

    public static Outcome<AssetDownloadResult> NoPlainName() =>
        Failed(UploadDownloadHandlerStatus.ParameterError, "The server gives the file a name that can't be used");
}
