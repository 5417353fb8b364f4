import { ApiError } from '#/api/ApiError.ts';
import { UnreadableFileError } from '#/ui/files/uploadChatFile.ts';
import { pressNow } from '../../press.ts';
import type { Episode, EpisodePlace } from '../../records.ts';
import { createEpisode } from '../client.ts';
import { photoTooLarge, saveEpisodeDrawing } from './client.ts';
import { mostPhotoBytes, type Stroke } from './records.ts';

export interface DraftState {
  strokes: readonly Stroke[];
  /** The stroke lists before each change, newest last. */
  undoList: readonly (readonly Stroke[])[];
  busy: boolean;
  /** Why the last save failed. */
  error: unknown;
}

export type SaveResult = { ok: true; episode: Episode | undefined } | { ok: false; error: unknown };

export interface DraftSubject {
  symptomUuid: string;
  place: EpisodePlace;
  /** Undefined in the wizard, until the first save. */
  episode: Episode | undefined;
  initial: readonly Stroke[] | undefined;
  /** Shows the drawing that is about to be sent on the other screens. */
  showAhead: (episodeUuid: string, strokes: readonly Stroke[]) => void;
  upload: (episodeUuid: string, photo: File) => Promise<unknown>;
  /** Refetches Health's queries. */
  refresh: () => Promise<unknown>;
}

/**
 * The strokes and photos of one editor. A save sends whatever is missing, in order: the episode, the
 * drawing, each photo. So after a failure the next save continues, and sends nothing twice.
 */
export class PlaceDraft {
  private readonly subject: DraftSubject;
  private readonly listeners = new Set<() => void>();
  private readonly photos: File[] = [];
  private state: DraftState;
  private episode: Episode | undefined;
  private isChanged = false;
  private running: Promise<SaveResult> | undefined;

  constructor(subject: DraftSubject) {
    this.subject = subject;
    this.episode = subject.episode;
    this.state = { strokes: subject.initial ?? [], undoList: [], busy: false, error: null };
  }

  current = (): DraftState => this.state;

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Until the first stroke, a refetched drawing replaces the one that the editor opened with. */
  beginFrom = (strokes: readonly Stroke[]): void => {
    const isUntouched = !this.isChanged && this.state.undoList.length === 0;
    if (isUntouched && strokes !== this.state.strokes) this.show({ strokes });
  };

  commit = (strokes: readonly Stroke[]): void => {
    this.draw(strokes, [...this.state.undoList, this.state.strokes]);
  };

  undo = (): void => {
    const before = this.state.undoList.at(-1);
    if (before) this.draw(before, this.state.undoList.slice(0, -1));
  };

  addPhoto = (file: File): Promise<SaveResult> => {
    if (file.size > mostPhotoBytes) return Promise.resolve(this.fail(photoTooLarge()));
    this.photos.push(file);
    return this.persist(true);
  };

  /** Without `force`, nothing is sent unless there is something to save. */
  persist = (force = false): Promise<SaveResult> => {
    // A stroke that was undone is no reason to start an episode.
    const hasDrawing = this.isChanged && (this.episode || this.state.strokes.length > 0);
    if (force || hasDrawing || this.photos.length > 0) {
      this.running ??= this.save().finally(() => {
        this.running = undefined;
        this.show({ busy: false });
      });
    }
    return this.running ?? Promise.resolve({ ok: true, episode: this.episode });
  };

  private async save(): Promise<SaveResult> {
    const { symptomUuid, place, showAhead, refresh } = this.subject;
    this.show({ busy: true, error: null });
    try {
      this.episode ??= await createEpisode({
        symptom_uuid: symptomUuid,
        place,
        press: pressNow(),
      });
      if (this.isChanged) {
        showAhead(this.episode.uuid, this.state.strokes);
        await saveEpisodeDrawing(this.episode.uuid, this.state.strokes);
        this.isChanged = false;
      }
      do {
        await this.sendPhotos(this.episode);
        await refresh();
        // A photo may have been added meanwhile.
      } while (this.photos.length > 0);
      return { ok: true, episode: this.episode };
    } catch (error) {
      // What was saved before the failure stays saved.
      refresh();
      return this.fail(error);
    }
  }

  private async sendPhotos({ uuid }: Episode): Promise<void> {
    for (let photo = this.photos[0]; photo; photo = this.photos[0]) {
      try {
        await this.subject.upload(uuid, photo);
        this.photos.shift();
      } catch (error) {
        if (isHopeless(error)) this.photos.shift();
        throw error;
      }
    }
  }

  /** Ignored during a save, so that the strokes sent are always the strokes shown. */
  private draw(strokes: DraftState['strokes'], undoList: DraftState['undoList']): void {
    if (this.state.busy) return;
    this.isChanged = true;
    this.show({ strokes, undoList });
  }

  private fail(error: unknown): SaveResult {
    this.show({ error });
    return { ok: false, error };
  }

  private show(change: Partial<DraftState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }
}

/** Such a file would make every later save fail as well. */
const isHopeless = (error: unknown) =>
  error instanceof UnreadableFileError || (error instanceof ApiError && error.status === 422);
