/*
 * The editor's screen: a canvas, a choice of tools, undo, a photo picker and the two ways out. The
 * strokes live in the draft from usePlaceDrawing, and this component keeps only the chosen tool.
 * Both exits save first and leave after the save has succeeded, provided that the screen is still
 * shown.
 */
import { Eraser, Pencil, Undo2 } from 'lucide-react';
import { useState } from 'react';
import { useIsShown } from '#/api/appData.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode, Symptom } from '../../records.ts';
import { openEpisodeOf, saveErrorText } from '../../saveErrorText.ts';
import type { BodyPlace } from '../places/bodyPlaces.ts';
import { PlaceTrail } from '../places/PlaceTrail.tsx';
import look from '../symptoms.module.css';
import { DrawingCanvas } from './DrawingCanvas.tsx';
import { PhotoPicker } from './PhotoPicker.tsx';
import styles from './PlaceDraw.module.css';
import type { Stroke } from './records.ts';
import { usePlaceDrawing } from './usePlaceDrawing.ts';

export interface PlaceDrawProps {
  symptom: Symptom;
  place: BodyPlace;
  /** Undefined in the wizard, where the first save creates it. */
  episode?: Episode;
  initial?: readonly Stroke[] | undefined;
  onBack: () => void;
  onDone: (episode: Episode) => void;
}

/**
 * The const assertion keeps the values as the literals 'pencil' and 'eraser', so that setTool
 * accepts them as a Stroke tool.
 */
const tools = [
  {
    value: 'pencil',
    label: (
      <>
        <Pencil size={16} aria-hidden="true" /> Pencil
      </>
    ),
  },
  {
    value: 'eraser',
    label: (
      <>
        <Eraser size={16} aria-hidden="true" /> Eraser
      </>
    ),
  },
] as const;

/** The editor for drawing on a place and adding photos of it. */
export function PlaceDraw({ symptom, place, episode, initial, onBack, onDone }: PlaceDrawProps) {
  const [tool, setTool] = useState<Stroke['tool']>('pencil');
  const isShown = useIsShown();
  // Read when the save settles, not when the button is pressed: by then the user may have gone
  // elsewhere, and navigating would pull them away.
  const goBack = () => isShown.current && onBack();
  const draft = usePlaceDrawing({
    symptomUuid: symptom.uuid,
    place: { key: place.key, name: place.name },
    episode,
    initial,
    onWaiting: onBack,
  });
  // Unforced, so going back from an untouched drawing creates no episode. After most failures the
  // editor stays open with the message below.
  const back = () =>
    draft.persist().then(goBack, (failure) => {
      // Retrying can't help while another episode is open: the shell's notice keeps the drawing then.
      if (openEpisodeOf(failure)) goBack();
    });
  // Forced, so that an episode can be started without a stroke or a photo. The empty handler only
  // keeps the rejection from going unhandled; the failure is shown under the buttons.
  const finish = () =>
    draft.persist(true).then(
      (saved) => saved && isShown.current && onDone(saved),
      () => {},
    );

  // The canvas and undo are disabled while busy, because the draft ignores changes to the strokes
  // during a save.
  return (
    <div className={styles.editor}>
      <PlaceTrail place={place} aria-label="Back" busy={draft.busy} onClick={back} />
      <DrawingCanvas
        place={place}
        strokes={draft.strokes}
        tool={tool}
        disabled={draft.busy}
        onChange={draft.commit}
      />
      <div className={look.chips}>
        <ChoiceButtons label="Tool" hideLabel options={tools} value={tool} onChange={setTool} />
        <Button
          variant="ghost"
          size="sm"
          className={styles.undo}
          disabled={!draft.canUndo || draft.busy}
          onClick={draft.undo}
        >
          <Undo2 size={16} aria-hidden="true" /> Undo
        </Button>
      </div>
      <div className={styles.ends}>
        <PhotoPicker busy={draft.busy} onPick={draft.addPhoto} />
        <Button loading={draft.busy} onClick={finish}>
          {episode ? 'Done' : `Start the ${symptom.episode_word}`}
        </Button>
      </div>
      {draft.refused ? <Notice tone="error">{saveErrorText(draft.refused)}</Notice> : null}
      <HealthSaveFailure saving={draft.saving} />
    </div>
  );
}
