import Database from 'libsql';

/**
 * The records of every family, as JSON in one SQLite file. A kind of record belongs to one family;
 * its owner is the user's id, or 'server' for what all users share.
 */
export class Store {
  private readonly database: Database.Database;

  /** @param path the SQLite file, or ":memory:" */
  constructor(path: string) {
    this.database = new Database(path);
    this.database.exec(`
      PRAGMA journal_mode = WAL;
      PRAGMA synchronous = NORMAL;
      CREATE TABLE IF NOT EXISTS records (
        position INTEGER PRIMARY KEY, kind TEXT, owner TEXT, id TEXT, body TEXT,
        UNIQUE (kind, owner, id)
      );
      CREATE TABLE IF NOT EXISTS files (id TEXT PRIMARY KEY, type TEXT, bytes BLOB);
    `);
  }

  /** The records of one kind and owner, in the order they were first saved. */
  records<T extends object>(kind: string, owner: string): Records<T> {
    const run = (sql: string) => this.database.prepare(sql);
    const parse = (row: unknown) => JSON.parse((row as { body: string }).body) as T;
    return {
      list: () =>
        run('SELECT body FROM records WHERE kind = ? AND owner = ? ORDER BY position')
          .all(kind, owner)
          .map(parse),
      get: (id) => {
        const row = run('SELECT body FROM records WHERE kind = ? AND owner = ? AND id = ?').get(
          kind,
          owner,
          id,
        );
        return row ? parse(row) : undefined;
      },
      save: (id, record) => {
        run(
          `INSERT INTO records (kind, owner, id, body) VALUES (?, ?, ?, ?)
           ON CONFLICT (kind, owner, id) DO UPDATE SET body = excluded.body`,
        ).run(kind, owner, id, JSON.stringify(record));
        return record;
      },
      remove: (id) =>
        run('DELETE FROM records WHERE kind = ? AND owner = ? AND id = ?').run(kind, owner, id)
          .changes > 0,
    };
  }

  saveFile(id: string, type: string, bytes: Uint8Array): void {
    this.database
      .prepare('INSERT OR REPLACE INTO files (id, type, bytes) VALUES (?, ?, ?)')
      .run(id, type, Buffer.from(bytes));
  }

  file(id: string): { type: string; bytes: Uint8Array<ArrayBuffer> } | undefined {
    const row = this.database.prepare('SELECT type, bytes FROM files WHERE id = ?').get(id);
    return row as { type: string; bytes: Uint8Array<ArrayBuffer> } | undefined;
  }

  removeFile(id: string): void {
    this.database.prepare('DELETE FROM files WHERE id = ?').run(id);
  }

  /** What the files take, by the first part of their ids; those without one count as `rest`. */
  fileSizes(rest: string): { bucket: string; size_bytes: number; object_count: number }[] {
    return this.database
      .prepare(
        `SELECT iif(instr(id, '/'), substr(id, 1, instr(id, '/') - 1), ?) AS bucket,
           sum(length(bytes)) AS size_bytes, count(*) AS object_count
         FROM files GROUP BY bucket`,
      )
      .all(rest) as ReturnType<Store['fileSizes']>;
  }

  /** The size of the whole database in bytes. */
  size(): number {
    const sql = 'SELECT page_count * page_size AS size FROM pragma_page_count, pragma_page_size';
    return (this.database.prepare(sql).get() as { size: number }).size;
  }

  /** Everything `change` writes is kept, or nothing of it. */
  together<T>(change: () => T): T {
    return this.database.transaction(change)();
  }
}

export interface Records<T> {
  list(): T[];
  get(id: string): T | undefined;
  save(id: string, record: T): T;
  remove(id: string): boolean;
}
