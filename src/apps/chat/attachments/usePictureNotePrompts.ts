import { useLayoutEffect, useRef, useState } from 'react';
import type { ChatFile } from '#/ui/files/records.ts';
import { needsNote } from './attachmentRules.ts';
import type { Attachments } from './useAttachments.ts';

export type PictureNotePrompts = ReturnType<typeof usePictureNotePrompts>;

export interface NoteRequest {
  file: ChatFile;
  /** Pass the file's record with the note, or nothing to skip the picture. */
  done: (noted?: ChatFile) => void;
}

/** Asks for a short note on each picture without text, one at a time. */
export function usePictureNotePrompts(
  { scope, files, replace }: Attachments,
  conversation: number | string = scope,
) {
  const [request, setRequest] = useState<NoteRequest | null>(null);
  const open = useRef<NoteRequest>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another conversation cancels the prompts
  useLayoutEffect(
    () => () => {
      open.current = null;
      setRequest(null);
    },
    [conversation],
  );

  function ask(file: ChatFile, goOn?: (file: ChatFile) => void) {
    const asked: NoteRequest = {
      file,
      done(noted) {
        if (open.current !== asked) return;
        open.current = null;
        setRequest(null);
        if (noted) replace(noted);
        goOn?.(noted ?? file);
      },
    };
    open.current = asked;
    setRequest(asked);
  }

  return {
    request,
    /** Asks for missing notes, then continues with the files that are ready by then. */
    prepare(send: (files: ChatFile[]) => void) {
      const walk = (passed: ChatFile[]) => {
        const file = files[passed.length];
        if (!file) send(passed);
        else if (needsNote(file)) ask(file, (noted) => walk([...passed, noted]));
        else walk([...passed, file]);
      };
      if (!open.current) walk([]);
    },
    edit(file: ChatFile) {
      if (!open.current) ask(file);
    },
  };
}
