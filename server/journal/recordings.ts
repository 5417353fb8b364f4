/*
 * Stores uploaded recordings as a file plus a small record that says which journal and which entry
 * or reflection they belong to. An upload starts without a holder, attach gives it one, and
 * removeOf deletes what a holder leaves behind. Uploads that never get a holder are swept away
 * when the same user uploads again. File and record share one id, and both are removed together.
 */
import { randomUUID } from 'node:crypto';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';

interface Asset {
  id: string;
  journal_id: string;
  /**
   * In milliseconds since the epoch, so that it can be compared directly with the current time
   * less a day.
   */
  stored_at: number;
  /** The entry or reflection to which it belongs, and with which it is deleted. */
  holder: string | null;
}

const aDay = 86_400_000;

/** A user's stored recordings. */
export class Recordings {
  private readonly services: Services;
  private readonly assets: Records<Asset>;

  constructor(services: Services, owner: string) {
    this.services = services;
    this.assets = services.store.records('journal-recordings', owner);
  }

  /**
   * Returns the id under which the client must then mention the recording in an entry or a reply.
   * Until that happens it has no holder and lasts for at least a day.
   */
  add(journal_id: string, type: string, bytes: Uint8Array): string {
    const now = this.services.now().getTime();
    // Recordings uploaded for an entry that was never saved.
    this.remove((asset) => asset.holder === null && asset.stored_at < now - aDay);
    const id = randomUUID();
    // The file is saved before its record, so a failure here leaves no record that points to a
    // file that does not exist.
    this.services.store.saveFile(fileOf(id), type, bytes);
    return this.assets.save(id, { id, journal_id, stored_at: now, holder: null }).id;
  }

  /**
   * A recording is found only through its own journal. The right id with the wrong journal gets
   * the same refusal as an unknown id.
   */
  file(journal: string, id: string) {
    const isThere = this.assets.get(id)?.journal_id === journal;
    return found(isThere ? this.services.store.file(fileOf(id)) : undefined, 'Recording');
  }

  /**
   * Claims a recording for one holder. Repeating the call with the same holder changes nothing, so
   * an entry can be saved again with the recordings it already has.
   */
  attach(journal: string, id: string, holder: string): void {
    const asset = this.assets.get(id);
    // A null holder is replaced by the new one and so equals it: free recordings pass, as do those
    // already held by this holder. With holder "a" stored and "b" asking, "a" differs from "b" and
    // the call is refused. An unknown id has no journal_id and fails the first comparison.
    if (asset?.journal_id !== journal || (asset.holder ?? holder) !== holder) {
      throw new Refusal(422, 'This recording is not available.');
    }
    this.assets.save(id, { ...asset, holder });
  }

  /**
   * The exceptions let a caller drop only the recordings that a holder no longer mentions. Without
   * them, everything it holds goes.
   */
  removeOf(holder: string, except: readonly string[] = []): void {
    this.remove((asset) => asset.holder === holder && !except.includes(asset.id));
  }

  private remove(goes: (asset: Asset) => boolean): void {
    for (const { id } of this.assets.list().filter(goes)) {
      this.services.store.removeFile(fileOf(id));
      this.assets.remove(id);
    }
  }
}

/**
 * Defined below the class but used only inside its methods, which run after the module has loaded.
 */
const fileOf = (id: string) => `journal/${id}`;
