/*
 * Lets an administrator choose the web search provider and manage the Mojeek key. A choice is
 * first held locally as a wish, then saved at once if its provider has a key or needs none;
 * otherwise a notice says what is missing. Entering a Mojeek key while Mojeek is wished for saves
 * the key and the choice as one change. To make that possible, `ProviderKeySettings` gets a copy
 * of `saving` whose `save` is `saveKey`.
 */
import { Globe } from 'lucide-react';
import { useState } from 'react';
import type { AiAdminSettings, AiAdminSettingsChange } from '#/api/aiAdmin.ts';
import { SavingStatus } from '#/ui/fields/SavingStatus.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { failedToSave, useSaveAiSettings } from '../client.ts';
import { ProviderKeySettings } from './ProviderKeySettings.tsx';
import styles from './providers.module.css';

const searchProviders = [
  { value: 'yahoo', label: 'Yahoo' },
  { value: 'mojeek', label: 'Mojeek' },
  { value: 'brave', label: 'Brave' },
] as const;

/** The assistant's web search provider. One without a key is only saved together with its key. */
export function WebSearchSettings({ settings }: { settings: AiAdminSettings }) {
  const saving = useSaveAiSettings(settings);
  /** The choice until it is saved, which may require a key first. */
  const [wish, setWish] = useState<AiAdminSettings['search_provider']>();
  // The wish wins, so the select shows the new choice at once, even while it cannot be saved yet.
  const chosen = wish ?? settings.search_provider;
  const needsBraveKey = chosen === 'brave' && !settings.brave_configured;
  const needsMojeekKey = chosen === 'mojeek' && !settings.mojeek_configured;

  const saveProvider = (change: AiAdminSettingsChange, whenSaved?: () => void) =>
    saving.save(change, () => {
      // Clears the wish only if it is still the one just saved: if Yahoo is picked while Mojeek is
      // being saved, the wish stays 'yahoo'. A change without `search_provider` compares with
      // undefined and so leaves a waiting wish in place.
      setWish((latest) => (latest === change.search_provider ? undefined : latest));
      whenSaved?.();
    });

  const choose = (provider: AiAdminSettings['search_provider']) => {
    setWish(provider);
    // A Mojeek key that is still being saved counts as present, because `settings` does not show
    // it yet. Brave has no key field here, so only the setting decides.
    const hasKey =
      provider === 'brave'
        ? settings.brave_configured
        : provider === 'mojeek'
          ? settings.mojeek_configured || saving.pending.mojeek_api_key !== undefined
          : true;
    if (hasKey) saveProvider({ search_provider: provider });
  };

  const saveKey = (change: AiAdminSettingsChange, whenSaved: () => void) => {
    // With Yahoo saved and Mojeek wished for but without a key, `{ mojeek_api_key }` gains
    // `search_provider: 'mojeek'`. Removing a key carries no `mojeek_api_key`, so that change
    // passes through as it is, and so does a key entered while another provider is chosen.
    const completesChoice =
      change.mojeek_api_key && needsMojeekKey && settings.search_provider !== 'mojeek';
    saveProvider(completesChoice ? { ...change, search_provider: 'mojeek' } : change, whenSaved);
  };

  return (
    <section aria-label="Web search settings" className={styles.block}>
      <AdminSectionHeader
        title="Web search"
        icon={<Globe size={18} aria-hidden="true" />}
        caption="Choose the provider agents use to search the web. Changes apply to the next search for all users, including ongoing chats."
      />
      <div className={styles.fields}>
        <Select
          label="Search provider"
          options={searchProviders}
          value={chosen}
          onChange={choose}
        />
        {needsBraveKey && (
          <Notice tone="info">Brave needs an API key configured on the server.</Notice>
        )}
        {needsMojeekKey && <Notice tone="info">Add a Mojeek API key to use Mojeek.</Notice>}
        <h4 className={styles.heading}>Mojeek API key</h4>
        <ProviderKeySettings
          name="Mojeek"
          provider="mojeek"
          settings={settings}
          saving={{ ...saving, save: saveKey }}
        />
      </div>
      <SavingStatus saving={saving} failed={failedToSave} />
    </section>
  );
}
