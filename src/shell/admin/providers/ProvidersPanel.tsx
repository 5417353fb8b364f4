/*
 * Reads the admin settings and, once they are loaded, draws the blocks in a fixed order; each
 * block that takes settings gets the same object, while `ChatModelsSettings` is given none, and a
 * failed read shows its error text with a retry.
 */
import { errorText } from '#/api/ApiError.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useAdminSettings } from '../client.ts';
import { ChatModelsSettings } from './ChatModelsSettings.tsx';
import { ProviderSettings } from './ProviderSettings.tsx';
import { WebSearchSettings } from './WebSearchSettings.tsx';

/** Each block saves automatically, with its own queue. */
export function ProvidersPanel() {
  const read = useAdminSettings();
  return (
    <Loaded
      read={read}
      loading="Loading settings…"
      failed={errorText(read.error, 'Unable to load settings.')}
      canRetry
    >
      {(settings) => (
        <>
          <ProviderSettings name="DeepSeek" settings={settings} />
          <ChatModelsSettings />
          <ProviderSettings name="Deepgram" settings={settings} />
          <WebSearchSettings settings={settings} />
        </>
      )}
    </Loaded>
  );
}
