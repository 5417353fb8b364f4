/*
 * Starts an episode at a place the user names, either by a press on an existing tag or by typing a
 * name and choosing an icon. Both ways go through `choose`, which settles the place's key, and
 * then `startAt`, which opens an episode already going there or starts a new one. The draft and
 * the saving state are shared by the tags, the fields and the buttons.
 */
import type { FormEvent } from 'react';
import { useNavigate } from 'react-router';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode, EpisodePlace, Symptom, TagGroup } from '../../records.ts';
import { useStartEpisode } from '../client.ts';
import { symptomPath } from '../paths.ts';
import { whereTags } from '../records.ts';
import look from '../symptoms.module.css';
import { bodyPlaces } from './bodyPlaces.ts';

export interface ElsewhereFormProps {
  symptom: Symptom;
  /** Opens the episode that is already going at a place; false if there is none. */
  openAt: (key: string) => boolean;
  onStarted: (episode: Episode) => void;
}

type Tag = TagGroup['tags'][number];

/** A place in the user's own words: a tag of the Where group, or a new one with an icon. */
export function ElsewhereForm({ symptom, openAt, onStarted }: ElsewhereFormProps) {
  const navigate = useNavigate();
  // The icon is set from the start, so typing a name is enough to submit.
  const start: Tag = { label: '', icon: 'icon:map-pin' };
  // The uuid in the name keeps the drafts of different symptoms apart.
  const form = useForm(start, { keptAs: `new place of ${symptom.uuid}` });
  const { draft, change } = form;
  const starting = useStartEpisode(symptom.uuid, form);
  // With a started episode the caller decides what comes next. Without one it goes to the
  // symptom's page, replacing this history entry so that Back does not return to the form.
  const leave = (started?: Episode) =>
    started ? onStarted(started) : navigate(symptomPath(symptom), { replace: true });
  // `openAt` has to be asked first: if it returns true, nothing is started, which prevents a
  // second episode at the same place.
  const startAt = (place: EpisodePlace) => openAt(place.key) || starting.mutate(place, leave);
  // With a map, tags without an icon are left out; without a map, all of them are offered.
  const tags = whereTags(symptom).filter((tag) => tag.icon || !symptom.map);
  // A name of only spaces becomes empty here and so cannot be submitted.
  const typed = { label: draft.label.trim(), icon: draft.icon };
  const canStart = Boolean(typed.label && typed.icon);

  // A tag with an icon gets its lower-case label as key: "Left Ear" becomes "left ear", so other
  // capitals still lead to the same place. Without an icon, a label that exactly matches a body
  // place takes over that place's key. Any other tag only fills the form, where an icon has to be
  // chosen before it can start.
  const choose = ({ label, icon }: Tag) => {
    const onBody = bodyPlaces.find(({ name }) => name === label);
    if (icon) startAt({ key: label.toLowerCase(), name: label, icon });
    else if (onBody) startAt({ key: onBody.key, name: onBody.name });
    else change({ label, icon });
  };
  const submit = (event: FormEvent) => {
    // Keeps the browser from sending the form itself and reloading the page.
    event.preventDefault();
    // With both name and icon present, `choose` takes its first branch and so starts or opens an
    // episode.
    if (canStart) choose(typed);
  };

  return (
    <form className={forms.formStack} onSubmit={submit}>
      {tags.length > 0 && (
        <div className={look.chips}>
          {tags.map((tag) => (
            <Button
              key={tag.label}
              variant="ghost"
              size="sm"
              busy={starting}
              onClick={() => choose(tag)}
            >
              {tag.icon && <AppIcon icon={tag.icon} size="sm" />}
              {tag.label}
            </Button>
          ))}
        </div>
      )}
      <TextInput
        // A tile has opened the form: what is typed right after its press arrives.
        autoFocus={symptom.map !== null}
        label="Name"
        maxLength={40}
        value={draft.label}
        onChange={(label) => change({ label })}
      />
      <IconField
        context="health"
        showColor={false}
        icon={draft.icon}
        fallback="icon:plus"
        onChange={({ icon }) => change({ icon })}
      />
      {!draft.icon && <p className={look.quiet}>Choose an icon for this place.</p>}
      <Button type="submit" disabled={!canStart} busy={starting}>
        Start the {symptom.episode_word}
      </Button>
      <CancelButton form={form} />
      <HealthSaveFailure saving={starting} />
    </form>
  );
}
