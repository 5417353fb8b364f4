/*
 * Shows the profile's photo and its three texts, which are saved without a submit button. The
 * stored texts and the save hook go into useSelfSaving, which returns the text being edited, a
 * function to change it and the handlers for the element around the fields. The inputs and their
 * counters are built from the same texts, and the state of the save is shown at the side of the
 * section.
 */
import type { ChangeEvent } from 'react';
import { longestProfileTexts, type ProfileChange, type UserProfile } from '#/api/iamRecords.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { SavingStatus } from '#/ui/fields/SavingStatus.tsx';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import forms from '#/ui/kit/forms.module.css';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useSaveProfile } from '../client.ts';
import { ProfilePhotoEditor } from '../photo/ProfilePhotoEditor.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from './ProfileSectionBody.module.css';

/** The user's photo and texts. */
export function ProfileSectionBody({ profile }: { profile: UserProfile }) {
  const { name, headline, about } = profile;
  // An empty display name becomes null, which sets "none entered" apart from a typed text. With
  // display_name '' and name 'ann', this holds null and the input shows 'ann'.
  const stored = { display_name: profile.display_name || null, headline, about };
  const saving = useSaveProfile();
  const { text, change, handlers } = useSelfSaving(stored, saving, { pause: 600 });
  // Only null falls back to the name. An emptied input holds '', which ?? lets through, so the
  // name does not spring back while the user clears the field.
  const texts = { ...text, display_name: text.display_name ?? name };
  const box = (field: keyof ProfileChange) => ({
    className: forms.textControl,
    maxLength: longestProfileTexts[field],
    value: texts[field],
    // This spreads text and not texts: otherwise, editing the headline would also turn the
    // fallback name into an entered display name.
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      change({ ...text, [field]: event.target.value }),
  });
  const count = (field: keyof ProfileChange) => (
    <span className={styles.count}>
      {texts[field].length}/{longestProfileTexts[field]}
    </span>
  );

  return (
    <SettingsSection
      section="profile"
      side={<SavingStatus saving={saving} failed="Couldn't save." retryLabel="Retry" />}
    >
      <SectionCard>
        <div className={forms.formStack} {...handlers}>
          <ProfilePhotoEditor
            avatarId={profile.avatar_id}
            name={texts.display_name.trim() || name}
          />
          <FormField label="Display name">
            <input {...box('display_name')} autoComplete="name" placeholder={name} />
          </FormField>
          <FormField label="Headline" hint={count('headline')}>
            <input {...box('headline')} placeholder="A few words about you" />
          </FormField>
          <FormField
            label="About"
            hint={<>The assistant reads this when it answers you in chat. {count('about')}</>}
          >
            <textarea
              {...box('about')}
              rows={4}
              placeholder="Anything you want to remember or have the assistant know"
            />
          </FormField>
        </div>
      </SectionCard>
    </SettingsSection>
  );
}
