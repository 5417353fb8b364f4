import type { ChangeEvent } from 'react';
import { longestProfileTexts, type ProfileChange, type UserProfile } from '#/api/iamRecords.ts';
import { AutosaveStatus } from '#/ui/autosave/AutosaveStatus.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import forms from '#/ui/kit/forms.module.css';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { ProfilePhotoEditor } from '../photo/ProfilePhotoEditor.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from './ProfileSectionBody.module.css';
import { useProfileDraft } from './useProfileDraft.ts';

/** The user's photo and texts. */
export function ProfileSectionBody({ profile }: { profile: UserProfile }) {
  const { texts, type, saveNow, queue } = useProfileDraft(profile);
  const box = (name: keyof ProfileChange) => ({
    className: forms.textControl,
    maxLength: longestProfileTexts[name],
    value: texts[name],
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      type({ [name]: event.target.value }),
    onBlur: saveNow,
  });
  const count = (name: keyof ProfileChange) => (
    <span className={styles.count}>
      {texts[name].length}/{longestProfileTexts[name]}
    </span>
  );

  return (
    <SettingsSection section="profile" side={<AutosaveStatus {...queue} retryLabel="Retry" />}>
      <SectionCard>
        <div className={forms.formStack}>
          <ProfilePhotoEditor
            avatarId={profile.avatar_id}
            name={texts.display_name.trim() || profile.name}
          />
          <FormField label="Display name">
            <input {...box('display_name')} autoComplete="name" placeholder={profile.name} />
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
