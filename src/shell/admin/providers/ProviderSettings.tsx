/*
 * Edits the model and the API key of one provider through a single `saving` object, so one status
 * line covers both. Text typed for the model takes precedence over the saved setting until the
 * callback of its save clears it. `saveModel` is called on commit and handed to
 * `useSaveOnLeaving`, so it has to ignore blank and repeated values.
 */
import { useState } from 'react';
import type { AiAdminSettings } from '#/api/aiAdmin.ts';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { SavingStatus } from '#/ui/fields/SavingStatus.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { failedToSave, useSaveAiSettings } from '../client.ts';
import { ProviderKeySettings } from './ProviderKeySettings.tsx';
import { ProviderModelSelect } from './ProviderModelSelect.tsx';
import styles from './providers.module.css';

interface ProviderSettingsProps {
  name: keyof typeof captions;
  settings: AiAdminSettings;
}

const captions = {
  DeepSeek: 'Choose the Journal model and the DeepSeek API key shared by Journal and chat.',
  Deepgram: 'Speech-to-text for voice notes and spoken replies in Journal.',
};

/** The queries of whether Chat and Journal can use their providers. */
const readyKeys = [['ai-chat-status'], ['journal-status']];

/** The model and the key of one provider. */
export function ProviderSettings({ name, settings }: ProviderSettingsProps) {
  // Every name but DeepSeek maps to `deepgram`, so a further entry in `captions` also needs a case
  // here.
  const provider = name === 'DeepSeek' ? 'deepseek' : 'deepgram';
  const saving = useSaveAiSettings(settings, readyKeys);
  const field = `${provider}_model` as const;
  /** Until it is saved. */
  const [typed, setTyped] = useState<string>();
  // `??` rather than `||` lets an emptied field stay empty instead of jumping back to the saved
  // model.
  const model = typed ?? settings[field];

  const saveModel = (text: string) => {
    const next = text.trim();
    // Leaving the field or the page is no answer to why it was refused.
    const last = saving.isSuccess ? undefined : saving.variables?.[field];
    // With 'a' saved and a refused save of 'b', `last` is 'b': committing 'b' again does nothing,
    // while going back to 'a' is sent. If the last change was to the key, `last` is undefined and
    // the saved setting is compared.
    if (!next || next === (last ?? settings[field])) return;
    saving.save({ [field]: next }, () =>
      setTyped((latest) => (latest?.trim() === next ? undefined : latest)),
    );
  };
  useSaveOnLeaving(() => saveModel(model));

  return (
    <section aria-label={`${name} settings`} className={styles.block}>
      <AdminSectionHeader
        title={name}
        icon={<ProviderGlyph provider={provider} size={18} />}
        caption={captions[name]}
      />
      <div className={styles.fields}>
        <ProviderModelSelect name={name} value={model} onChange={setTyped} onCommit={saveModel} />
        <ProviderKeySettings name={name} provider={provider} settings={settings} saving={saving} />
      </div>
      <SavingStatus saving={saving} failed={failedToSave} />
    </section>
  );
}
