/*
 * Offers the start of an episode as a list row or as a button. A press either saves a new episode
 * and opens a page, or only navigates: to the form if a place is needed, or to the symptom if an
 * episode is already open. Both looks share this decision and the failure message below them.
 */
import { Plus } from 'lucide-react';
import { useNavigate } from 'react-router';
import { useIsBusy } from '#/api/waiting.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode, Symptom } from '../../records.ts';
import { useStartEpisode } from '../client.ts';
import { episodePath, symptomPath } from '../paths.ts';
import { isToldByPlaces, needsPlace, newEpisodeText } from '../records.ts';
import look from '../symptoms.module.css';

/**
 * `label` changes only the button; a row keeps the plus sign and its own text.
 */
export interface StartEpisodeButtonProps {
  symptom: Symptom;
  /** As a row of a list, which then opens the episode; a button opens the symptom's page. */
  asRow?: boolean;
  /** As a link with this text, instead of the plus sign. */
  label?: string;
}

/** Starts an episode with one press, or first asks where it is. */
export function StartEpisodeButton({ symptom, asRow, label }: StartEpisodeButtonProps) {
  const navigate = useNavigate();
  // Without an episode even a row leads to the symptom's page.
  const open = (episode?: Episode) =>
    navigate(asRow && episode ? episodePath(symptom, episode) : symptomPath(symptom));
  const starting = useStartEpisode(symptom.uuid);
  // The row isn't really disabled while it saves, so it keeps the focus; its click handler has to
  // ignore further presses itself.
  const isStarting = useIsBusy(starting);
  // An archived symptom, or one that isn't saved yet, can't get an episode.
  const isBlocked = symptom.archived || isUnsaved(symptom.uuid);

  const start = () => {
    // The order matters: a symptom that needs a place goes to its form even if it has open
    // episodes. For the others, an open episode is shown instead of starting a second.
    if (needsPlace(symptom)) return navigate(`${symptomPath(symptom)}/new`);
    if (symptom.open_episodes.length > 0) return open();
    starting.mutateAndOpen(undefined, open);
  };

  const text = newEpisodeText(symptom);
  const plus = <Plus size={16} aria-hidden="true" />;
  return (
    <>
      {asRow ? (
        <button
          type="button"
          className={classes(look.row, look.adds)}
          disabled={isBlocked}
          aria-disabled={isStarting || undefined}
          onClick={() => isStarting || start()}
        >
          {plus}
          {text}
        </button>
      ) : (
        <Button
          size="sm"
          variant={label ? 'link' : undefined}
          aria-label={label ?? (isToldByPlaces(symptom) ? text : `Start ${symptom.name}`)}
          disabled={isBlocked}
          busy={starting}
          onClick={start}
        >
          {label ?? plus}
        </Button>
      )}
      <HealthSaveFailure saving={starting} />
    </>
  );
}
