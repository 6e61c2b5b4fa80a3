/*
 * Keeps the server's data in one SQLite database and runs SQL for the other classes. In prepares
 * the folder and opens the database, and the constructor creates the tables that are missing.
 * After that callers bring their own SQL to Execute for changes and to Query for rows, both of
 * which build a command through Command and run it while holding one lock. AllOrNothing puts a
 * transaction around a series of such calls. Dispose must come after the last of them.
 */
using Microsoft.Data.Sqlite;

namespace Lumavo.ContentServer;

/// <summary>The server's tables. One connection serves all requests, one after the other.</summary>
internal sealed class Store : IDisposable
{
    /// <summary>
    /// Runs at every start, so each statement has to bear being repeated. "If not exists" leaves an
    /// existing table as it is: a column added here doesn't reach a database that was made earlier.
    /// The index on folders uses ifnull because SQLite counts nulls in a unique index as different;
    /// without it two folders without a parent could have the same name. In codes a login has one
    /// code, and no two logins share one.
    /// </summary>
    private const string Tables = """
        create table if not exists files (id text primary key, filename_disk text, filename_download text, type text, folder text, modified_on text, width integer, height integer, transparent integer);
        create table if not exists folders (id text primary key, name text, parent text);
        create unique index if not exists folder_names on folders (ifnull(parent, ''), name);
        create table if not exists bundles (id text primary key, title text, local_path text, platform_ios text, platform_android text, user_email text);
        create table if not exists accounts (login text primary key, password text);
        create table if not exists sessions (token text primary key, login text, began text);
        create table if not exists codes (login text primary key, code text unique);
        create table if not exists events (moment text, login text, name text, value text);
        """;

    private readonly SqliteConnection connection;
    /// <summary>
    /// A SqliteConnection isn't made for use by several threads at once, so commands run only while
    /// this is held.
    /// </summary>
    private readonly Lock access = new();

    public Store(string path)
    {
        // Without pooling, disposing of the connection really closes the file instead of keeping
        // it open for later use.
        connection = new($"Data Source={path};Pooling=False");
        connection.Open();
        // The journal mode can't be switched inside a transaction, so it is set here, before
        // AllOrNothing can begin one.
        Execute("pragma journal_mode = wal;" + Tables);
    }

    /// <summary>The tables of a server that keeps everything in this folder. Throws a <see cref="ServerException"/> when it can't.</summary>
    public static Store In(string folder)
    {
        try
        {
            // Does nothing when the folder exists. Server.Start relies on this step: it opens its
            // "running" file in the same folder right afterwards.
            Directory.CreateDirectory(folder);
            return new(Path.Combine(folder, "content.db"));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or SqliteException)
        {
            // Only failures of the folder, its permissions or the database become this one
            // sentence; other exceptions pass unchanged.
            throw new ServerException($"Nothing can be kept in {folder}: {error.Message} --data DIR takes another folder.");
        }
    }

    /// <summary>Answers how many rows were changed.</summary>
    public int Execute(string sql, params (string Name, object? Value)[] values)
    {
        lock (access)
        {
            // The SQL may hold several statements separated by semicolons, as the table
            // definitions do; one call runs them all.
            using var command = Command(sql, values);
            return command.ExecuteNonQuery();
        }
    }

    /// <summary>Either all of it is stored or, whatever ends it, nothing.</summary>
    public async Task AllOrNothing(Func<Task> changes)
    {
        // Leaving the method without a commit disposes of the transaction, which rolls it back.
        // Server.Start counts on that: when the port is taken, the accounts just made vanish too.
        // Only the database is undone, so files written meanwhile are the caller's to remove.
        // Calls can't be nested, as the connection allows one transaction at a time.
        using var transaction = connection.BeginTransaction();
        // The lock isn't held here, since C# allows no await inside one. Execute and Query take it
        // for themselves, and their commands join the open transaction through the connection.
        await changes();
        lock (access) transaction.Commit();
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params (string Name, object? Value)[] values)
    {
        // Also serves statements that change rows and return some, such as SupportApi's insert
        // with "returning number".
        lock (access)
        {
            using var command = Command(sql, values);
            using var rows = command.ExecuteReader();
            // Rows are read to the end into a list before the lock is released, so no caller holds
            // an open reader while another command runs. For this, read must take its values out
            // of the row at once and not keep the reader.
            var found = new List<T>();
            while (rows.Read()) found.Add(read(rows));
            return found;
        }
    }

    /// <summary>
    /// Takes no lock, so nothing may be using the store any more. Server disposes of the web
    /// application first for that reason.
    /// </summary>
    public void Dispose() => connection.Dispose();

    private SqliteCommand Command(string sql, (string Name, object? Value)[] values)
    {
        // CreateCommand gives the command the connection's current transaction, which is how
        // statements inside AllOrNothing belong to it. The caller disposes of the command and must
        // hold the lock.
        var command = connection.CreateCommand();
        command.CommandText = sql;
        // Names carry their prefix just as in the SQL, for example "$question". A null has to
        // become DBNull, since a parameter without a value makes the command fail. Bound values
        // are never read as SQL, so quotes in a text need no escaping.
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value ?? DBNull.Value);
        return command;
    }
}
