/*
 * Checks that the store's memory and its file stay the same through nested, waiting and failing
 * changes, and after the file is opened again. Most tests save short notes and read their words
 * back, which shows at once what was kept and in which order. Stores in memory are enough where
 * one store does everything; tests that reopen a store, or open a second one, use a file in a
 * temporary folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type Database from 'libsql';
import { expect, onTestFinished, test } from 'vitest';
import { createApp } from './app.ts';
import { Store } from './store.ts';
import { Wallet } from './wallet/wallet.ts';

const notesOf = (store: Store) => store.records<{ words: string[] }>('notes', 'anna');
const wordsIn = (store: Store) =>
  notesOf(store)
    .list()
    .flatMap(({ words }) => words);
const fail = () => {
  throw new Error('broken');
};

function newFile(): string {
  // Each file gets a folder of its own, because SQLite and the store's lock put further files
  // beside it. They are all removed with the folder.
  const folder = mkdtempSync(join(tmpdir(), 'ostrel-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return join(folder, 'ostrel.db');
}

test('a failure only rolls back what was written inside it', () => {
  const store = new Store(':memory:');
  const notes = notesOf(store);
  notes.save(1, { words: ['one'] });
  store.together(() => {
    notes.save(2, { words: ['two'] });
    // `remove` returns true, so `fail` runs after the record is gone. The error is caught inside
    // the outer change, which goes on and keeps "two".
    expect(() => store.together(() => notes.remove(1) && fail())).toThrow('broken');
  });
  expect(wordsIn(store)).toEqual(['one', 'two']);

  expect(() =>
    store.together(() => {
      // This inner change succeeds, but it is still undone when the outer one fails, and so is the
      // photo.
      store.together(() => notes.save(1, { words: ['changed'] }));
      store.saveFile('photo', 'image/png', new Uint8Array([1]));
      fail();
    }),
  ).toThrow('broken');
  expect(wordsIn(store)).toEqual(['one', 'two']);
  expect(store.file('photo')).toBeUndefined();
});

test("a change that waits and then fails doesn't affect the next one", async () => {
  const store = new Store(':memory:');
  const failing = store.inTurn(async () => {
    notesOf(store).save(1, { words: ['lost'] });
    // Gives other work a chance to run while the change is open. Without turns, the next save
    // would land inside this change and be rolled back with it.
    await new Promise(setImmediate);
    fail();
  });
  const next = store.inTurn(() => notesOf(store).save(2, { words: ['kept'] }));
  await expect(failing).rejects.toThrow('broken');
  await next;
  expect(wordsIn(store)).toEqual(['kept']);
});

/** How SQLite fails on a full disk: on a write, which it may then roll back by itself, or on the commit. */
const refusals = {
  'runs out of disk space': ['PRAGMA max_page_count = 1', 'PRAGMA max_page_count = 4294967294'],
  'fails to commit': ['INSERT INTO promises VALUES (99)', ''],
};

test.each(Object.entries(refusals))(
  'a change that %s is rejected, and the next one is saved',
  (_, [refuse = '', mend = '']) => {
    const file = newFile();
    const store = new Store(file);
    // The limit on pages and the foreign key check apply to one connection, so the test has to use
    // the store's own.
    const { database } = store as unknown as { database: Database.Database };
    // The reference is checked at the commit and not at the insert. No record has position 99, so
    // the change only fails when it is released.
    database.exec(`PRAGMA foreign_keys = ON; CREATE TABLE promises (
      position REFERENCES records (position) DEFERRABLE INITIALLY DEFERRED)`);
    notesOf(store).save(1, { words: ['before'] });
    const fillDisk = () => {
      // SQLite doesn't set the limit below the present size, so the file just can't grow, and the
      // long note below needs new pages.
      database.exec(refuse);
      notesOf(store).save(2, { words: ['x'.repeat(100_000)] });
    };
    expect(() => store.together(fillDisk)).toThrow();
    // The shelf was dropped with the failed change, so this reads the file again.
    expect(wordsIn(store)).toEqual(['before']);
    database.exec(mend);
    store.together(() => notesOf(store).save(3, { words: ['after'] }));
    store.close();
    const next = new Store(file);
    // A new store has nothing in memory, so this shows that the file itself has both notes.
    expect(wordsIn(next)).toEqual(['before', 'after']);
    next.close();
  },
);

test('values in memory only change when they are saved', () => {
  const store = new Store(':memory:');
  // This read also loads the notes into memory. Without it, the save would only reach the
  // database, and the test wouldn't check the copy in memory.
  expect(wordsIn(store)).toEqual([]);
  // `save` hands back the caller's own object, while the store keeps a frozen copy, so this push
  // changes only the caller's.
  notesOf(store)
    .save(1, { words: ['one'] })
    .words.push('behind its back');
  expect(() => notesOf(store).get(1)?.words.push('again')).toThrow(TypeError);
  expect(wordsIn(store)).toEqual(['one']);
});

test('a file can only be open in one store, and the next one continues with its records and ids', () => {
  const file = newFile();
  const first = new Store(file);
  const notes = notesOf(first);
  notes.save(1, { words: ['numbered by hand'] });
  // Number 1 is taken by hand, so `nextId` skips it and gives 2.
  notes.save(notes.nextId(), { words: ['removed'] });
  notes.save(3, { words: ['numbered by hand, and removed'] });
  notes.remove(2);
  // 3 is above the last number given out, so removing it raises that number to 3. This is why the
  // second store continues with 4.
  notes.remove(3);
  expect(() => new Store(file)).toThrow('Another Ostrel server is using');
  first.close();

  const second = new Store(file);
  expect(wordsIn(second)).toEqual(['numbered by hand']);
  expect(notesOf(second).nextId()).toBe(4);
  second.close();
});

test('a sample is written once, even into an older file', () => {
  const file = newFile();
  const goalsAfterStart = (sample: boolean) => {
    const { services, userId } = createApp({ file, sample });
    const goals = new Wallet(services.store, userId).goals();
    // The file has to be released before the next start can open it.
    services.store.close();
    return goals.length;
  };
  // The starts run in order on the same file: none without the sample, two once it is written, and
  // still two after another start.
  expect([false, true, true].map(goalsAfterStart)).toEqual([0, 2, 2]);
});
