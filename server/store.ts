import Database from 'libsql';

/** The records of one kind and owner. Returned records are frozen: to change one, save a copy. */
export interface Records<T> {
  /** In the order in which they were first saved. The caller can sort or reverse the list. */
  list(): T[];
  get(id: string | number): T | undefined;
  save(id: string | number, record: T): T;
  remove(id: string | number): boolean;
  /** A number that no record of this kind and owner has ever had, not even a removed one. */
  nextId(): number;
}

/** Another server has opened the same file. */
export class StoreInUse extends Error {}

/**
 * The records of all families, as JSON in one SQLite file. A kind of record belongs to one family; its
 * owner is the user's id, or 'server' for records shared by all users. A kind is parsed once and then
 * kept in memory; every change is written through.
 */
export class Store {
  private readonly database: Database.Database;
  private readonly unlock: () => void;
  private readonly statements = new Map<string, Database.Statement>();
  private readonly shelves = new Map<string, Map<string, object>>();
  /** For each change in progress, outermost first, the shelves to which it has written. */
  private readonly written: Set<string>[] = [];
  private lastTurn: Promise<unknown> = Promise.resolve();

  /** @param path the SQLite file, or ":memory:" */
  constructor(path: string) {
    this.unlock = path === ':memory:' ? () => {} : lock(path);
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

  records<T extends object>(kind: string, owner: string): Records<T> {
    const key = `${kind} ${owner}`;
    const shelf = () => (this.shelves.get(key) ?? this.load(key, kind, owner)) as Map<string, T>;
    const write = (sql: string, ...values: string[]) => {
      for (const shelves of this.written) shelves.add(key);
      this.statement(sql).run(kind, owner, ...values);
    };
    const lastIds = () => this.records<{ last: number }>('last-ids', owner);
    const lastId = () => lastIds().get(kind)?.last ?? 0;
    return {
      list: () => [...shelf().values()],
      get: (id) => shelf().get(String(id)),
      save: (id, record) => {
        const body = JSON.stringify(record);
        write(
          `INSERT INTO records (kind, owner, id, body) VALUES (?, ?, ?, ?)
           ON CONFLICT (kind, owner, id) DO UPDATE SET body = excluded.body`,
          String(id),
          body,
        );
        this.shelves.get(key)?.set(String(id), frozen(JSON.parse(body)));
        return record;
      },
      remove: (id) => {
        if (!shelf().has(String(id))) return false;
        write('DELETE FROM records WHERE kind = ? AND owner = ? AND id = ?', String(id));
        // The number may have been assigned by hand, as in a sample.
        if (/^\d{1,15}$/.test(String(id)) && Number(id) > lastId())
          lastIds().save(kind, { last: Number(id) });
        return shelf().delete(String(id));
      },
      nextId: () => {
        let last = lastId() + 1;
        while (shelf().has(String(last))) last += 1;
        return lastIds().save(kind, { last }).last;
      },
    };
  }

  /** Saves everything that `change` writes, or nothing if it throws. Can be nested. */
  together<T>(change: () => T): T {
    this.begin();
    let isWhole = false;
    try {
      const result = change();
      isWhole = true;
      return result;
    } finally {
      this.end(isWhole);
    }
  }

  /**
   * `together` for an asynchronous change: such changes run one after the other. Each write request
   * already has its own turn, and must never wait for another one. Work that continues after its
   * request needs a turn of its own, so that a failure of another request can't roll back its writes.
   */
  inTurn<T>(change: () => T | Promise<T>, isWanted = () => true): Promise<T> {
    const turn = this.lastTurn.then(async () => {
      this.begin();
      let isWhole = false;
      try {
        const result = await change();
        isWhole = isWanted();
        return result;
      } finally {
        this.end(isWhole);
      }
    });
    this.lastTurn = turn.catch(() => {});
    return turn;
  }

  saveFile(id: string, type: string, bytes: Uint8Array): void {
    const sql = 'INSERT OR REPLACE INTO files (id, type, bytes) VALUES (?, ?, ?)';
    this.statement(sql).run(id, type, Buffer.from(bytes));
  }

  file(id: string): { type: string; bytes: Uint8Array<ArrayBuffer> } | undefined {
    const row = this.statement('SELECT type, bytes FROM files WHERE id = ?').get(id);
    return row as { type: string; bytes: Uint8Array<ArrayBuffer> } | undefined;
  }

  removeFile(id: string): void {
    this.statement('DELETE FROM files WHERE id = ?').run(id);
  }

  /** The total size of the files by the first part of their ids, or as `rest` for those without one. */
  fileSizes(rest: string): { bucket: string; size_bytes: number; object_count: number }[] {
    return this.statement(
      `SELECT iif(instr(id, '/'), substr(id, 1, instr(id, '/') - 1), ?) AS bucket,
         sum(length(bytes)) AS size_bytes, count(*) AS object_count
       FROM files GROUP BY bucket`,
    ).all(rest) as ReturnType<Store['fileSizes']>;
  }

  /** The size of the whole database in bytes. */
  size(): number {
    const sql = 'SELECT page_count * page_size AS size FROM pragma_page_count, pragma_page_size';
    return (this.statement(sql).get() as { size: number }).size;
  }

  /** Lets another store open the same file. */
  close(): void {
    this.statements.clear();
    this.database.close();
    this.unlock();
  }

  private load(key: string, kind: string, owner: string): Map<string, object> {
    const sql = 'SELECT id, body FROM records WHERE kind = ? AND owner = ? ORDER BY position';
    const rows = this.statement(sql).all(kind, owner) as { id: string; body: string }[];
    const shelf = new Map(rows.map(({ id, body }) => [id, frozen<object>(JSON.parse(body))]));
    this.shelves.set(key, shelf);
    return shelf;
  }

  private begin(): void {
    this.database.exec('SAVEPOINT change');
    this.written.push(new Set());
  }

  private end(keep: boolean): void {
    const written = this.written.pop() ?? [];
    let isKept = false;
    try {
      if (keep) this.database.exec('RELEASE change');
      isKept = keep;
    } finally {
      if (!isKept) {
        this.takeBack();
        // The file still has the previous records, so these are read from it again.
        for (const key of written) this.shelves.delete(key);
      }
    }
  }

  /** A full disk makes the release fail too. If the change stayed open, all later ones would be lost. */
  private takeBack(): void {
    // SQLite may already have rolled it back.
    if (!this.database.inTransaction) return;
    const isOutermost = this.written.length === 0;
    this.database.exec(isOutermost ? 'ROLLBACK' : 'ROLLBACK TO change; RELEASE change');
  }

  private statement(sql: string): Database.Statement {
    const statement = this.statements.get(sql) ?? this.database.prepare(sql);
    this.statements.set(sql, statement);
    return statement;
  }
}

/**
 * Two servers would each rely on their own memory. The lock is held by SQLite, so the system releases
 * it when its process dies. It is on a separate file, so that a backup can still read the records.
 */
function lock(path: string): () => void {
  const lockFile = new Database(`${path}.lock`, { timeout: 0 });
  try {
    lockFile.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new StoreInUse(
      `Another Ostrel server is using ${path}. Stop it, or give this one its own folder with OSTREL_DATA.`,
    );
  }
  return () => {
    lockFile.exec('ROLLBACK');
    lockFile.close();
  };
}

function frozen<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  for (const inner of Object.values(value)) frozen(inner);
  return Object.freeze(value);
}
