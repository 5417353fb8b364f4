import { useEffect, useEffectEvent, useState } from 'react';
import type { AiAdminSettings } from '#/api/aiAdmin.ts';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { AutosaveStatus } from '#/ui/autosave/AutosaveStatus.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { useAdminSettingsAutosave } from '../client.ts';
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

/** The model and the key of one provider. */
export function ProviderSettings({ name, settings }: ProviderSettingsProps) {
  const provider = name === 'DeepSeek' ? 'deepseek' : 'deepgram';
  const queue = useAdminSettingsAutosave({ refreshesProviderStatus: true });
  const stored = settings[`${provider}_model`];
  const { draft, from, change, forget } = useDraft({ model: stored });
  const { model } = draft;
  const [sent, setSent] = useState<{ model: string; isSaved: boolean }>();

  const saveModel = (text: string) => {
    const next = text.trim();
    // After a failure or during a save, the server's value is unknown.
    const known = sent ? sent.isSaved && sent.model : from.model;
    if (!next || next === known) return;
    setSent({ model: next, isSaved: false });
    queue.save({ [`${provider}_model`]: next }, () =>
      setSent((latest) => latest && { ...latest, isSaved: latest.model === next }),
    );
  };
  useSaveOnLeaving(() => saveModel(model));

  const isSettled = sent?.isSaved === true && model.trim() === stored;
  const followAgain = useEffectEvent(() => {
    forget();
    setSent(undefined);
  });
  useEffect(() => {
    if (isSettled) followAgain();
  }, [isSettled]);

  return (
    <section aria-label={`${name} settings`} className={styles.block}>
      <AdminSectionHeader
        title={name}
        icon={<ProviderGlyph provider={provider} size={18} />}
        caption={captions[name]}
      />
      <div className={styles.fields}>
        <ProviderModelSelect
          name={name}
          value={model}
          onChange={(text) => change({ model: text })}
          onCommit={saveModel}
        />
        <ProviderKeySettings
          name={name}
          provider={provider}
          settings={settings}
          save={queue.save}
        />
      </div>
      <AutosaveStatus {...queue} />
    </section>
  );
}
