/*
 * Times how long a process takes from launch to exit by starting the running executable again as a
 * child, with one argument that says which picture is wanted. Run starts nine pairs, a bare window
 * and an engine picture in turn, and gives the two medians to Report.Compare. ShowPicture and
 * ShowWindow are the two pictures: each sets up from nothing, draws once and returns, since
 * whatever a child does beyond that would count as start-up time.
 */
using System.Diagnostics;
using Lumavo.Engine;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Lumavo.Bench;

/// <summary>From the start of the process to the first picture, beside a bare program that opens a window and clears it.</summary>
public static class StartBench
{
    private const int Runs = 9;

    public const string Picture = "--first-picture", Window = "--bare-window";

    public static void Run()
    {
        double[] ours = new double[Runs], theirs = new double[Runs];
        for (int i = 0; i < Runs; i++)
        {
            // Both kinds run in each turn, so a machine that slows down or warms up during the
            // bench burdens both alike.
            theirs[i] = Time(Window);
            ours[i] = Time(Picture);
        }
        Report.Compare("first picture", limit: 2, new Cost(Cost.Percentile(ours, 0.5), 0), "bare window", new Cost(Cost.Percentile(theirs, 0.5), 0));
    }

    /// <summary>A card with a title, as the program begins.</summary>
    public static void ShowPicture()
    {
        Host.Start(new HostOptions { Mode = HostMode.Window });
        new Node("Camera") { Position = new(0, 0, -3) }.Add(new Camera());
        var screen = new Node("Screen");
        screen.Add(new Canvas());
        screen.Add(new RoundedImage());
        screen.Child("Title").Add(new Label { Text = "Lumavo", Colour = Colour.Black });
        Host.Step(1 / 60.0);
    }

    public static unsafe void ShowWindow()
    {
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        // SDL reads these attributes when the window and its context are made, so they have to be
        // set before both.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        var window = SDL_CreateWindow("Bare", 1280, 800, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        SDL_GL_CreateContext(window);
        var gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        gl.ClearColor(1, 1, 1, 1);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        SDL_GL_SwapWindow(window);
    }

    /// <summary>The child leaves right after its picture, so its whole life is what is measured.</summary>
    private static double Time(string what)
    {
        // Taken before the process exists, so the system's work of creating it counts too.
        var started = Stopwatch.GetTimestamp();
        using var child = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, what) { RedirectStandardError = true })!;
        // Emptied before the wait: a child that fills the pipe would block on writing, and
        // WaitForExit would then not return.
        child.StandardError.ReadToEnd();
        child.WaitForExit();
        if (child.ExitCode != 0) throw new InvalidOperationException($"{what} ended with {child.ExitCode}; is there a display?");
        return Stopwatch.GetElapsedTime(started).TotalMilliseconds;
    }
}
