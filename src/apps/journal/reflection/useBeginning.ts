import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { useJournalId } from '../JournalLayout.tsx';
import { reflectionPath } from '../paths.ts';
import { type ReflectionPreset, type ReflectionSession, replyTurn } from '../records.ts';
import { useStartReflection } from './client.ts';

/**
 * Has the server create the reflection that "Start check-in" has opened, while one already types the first
 * reply. Until then, `session` stands for it.
 */
export function useBeginning(id: string) {
  const journal = useJournalId();
  const navigate = useNavigate();
  const preset: ReflectionPreset | undefined = useLocation().state?.preset;
  const [session] = useState(() => preset && beginningOf(id, journal, preset));
  const starting = useStartReflection(journal, id);
  useActOnce('preset', (chosen) =>
    starting.mutateForAnswer((chosen as ReflectionPreset).key, (created) => {
      // The next page may be on its way already.
      if (window.location.pathname !== reflectionPath(id)) return;
      navigate(reflectionPath(created.id), { replace: true, state: { begunAs: id } });
    }),
  );
  const failure = useFailureText(starting, 'Could not start a reflection.');
  return { session, failure, again: starting.again };
}

const beginningOf = (
  id: string,
  journal_id: string,
  preset: ReflectionPreset,
): ReflectionSession => ({
  id,
  journal_id,
  status: 'draft',
  session_date: toIsoDate(),
  preset,
  turns: [{ ...replyTurn(id, 0, { content: preset.opening_question }), role: 'interviewer' }],
  prose: null,
  entry_id: null,
});
