using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>What was chosen in the desktop's window; none when the person gave up.</summary>
internal sealed record FileAnswer(string? Path);

/// <summary>The desktop's own window for choosing a file.</summary>
internal static unsafe class FileDialog
{
    /// <summary>None when this desktop has no such window.</summary>
    public static Task<FileAnswer?> Ask(Window window, IReadOnlyCollection<string> types)
    {
        var question = new Question(types);
        question.Show(window);
        return question.Answer.Task;
    }

    /// <summary>Keeps the names of the wanted files where SDL can read them until it has answered.</summary>
    private sealed class Question
    {
        private readonly nint name, pattern;
        private readonly SDL_DialogFileFilter* filter;
        private readonly GCHandle self;

        public Question(IReadOnlyCollection<string> types)
        {
            self = GCHandle.Alloc(this);
            var endings = string.Join(';', Mime.EndingsOf(types));
            (name, pattern) = (Marshal.StringToCoTaskMemUTF8(endings.Replace(";", ", ")), Marshal.StringToCoTaskMemUTF8(endings));
            filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
            *filter = new() { name = (byte*)name, pattern = (byte*)pattern };
            HasFilter = types.Count > 0;
        }

        public TaskCompletionSource<FileAnswer?> Answer { get; } = new();

        private bool HasFilter { get; }

        public void Show(Window window) =>
            SDL_ShowOpenFileDialog(&Take, GCHandle.ToIntPtr(self), window.Handle, HasFilter ? filter : null, HasFilter ? 1 : 0, (byte*)null, false);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void Take(nint state, byte** files, int chosenFilter)
        {
            var question = (Question)GCHandle.FromIntPtr(state).Target!;
            var answer = files == null ? null : new FileAnswer(*files == null ? null : Marshal.PtrToStringUTF8((nint)(*files)));
            question.Free();
            MainThread.Run(() => question.Answer.TrySetResult(answer));
        }

        private void Free()
        {
            self.Free();
            Marshal.FreeCoTaskMem(name);
            Marshal.FreeCoTaskMem(pattern);
            NativeMemory.Free(filter);
        }
    }
}
