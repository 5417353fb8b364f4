/*
 * Lets an administrator edit the list of chat models as a draft and save it as a whole. The loaded
 * list feeds the form, rows report changes that replace the draft's list, and nothing is sent
 * until the button is pressed. Saving passes both the starting list and the draft, so that the
 * user's changes can be applied to the server's latest list.
 */
import { MessagesSquare } from 'lucide-react';
import { useId, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { ChatModel } from '#/api/chatModels.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { randomId } from '#/platform/randomId.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { useAdminChatModels, useSaveChatModels } from '../client.ts';
import { ChatModelRow } from './ChatModelRow.tsx';
import styles from './providers.module.css';

/** The models available in chat. They are saved together, with a button. */
export function ChatModelsSettings() {
  const read = useAdminChatModels();
  // Until the list has loaded, the form gets the shared empty array, so renders in the meantime do
  // not pass a new one each time. "Add model" is disabled for as long as there is no data.
  const form = useForm({ models: read.data ?? none });
  const { models } = form.draft;
  const save = useSaveChatModels(form);
  const isSaving = useIsBusy(save);
  const failure = useFailureText(
    save,
    'Unable to save chat models. Choose exactly one enabled default and fill in each label and model id.',
  );
  const radioName = useId();
  const list = useRef<HTMLUListElement>(null);
  // Labels and model ids of spaces alone count as missing, and one incomplete row blocks saving
  // for all.
  const isComplete = models.every(
    ({ label, provider_model }) => label.trim() && provider_model.trim(),
  );

  // Expects the complete new list, not just the changed model.
  const edit = (changed: readonly ChatModel[]) => form.change({ models: changed });

  return (
    <section aria-label="Chat models" className={styles.block}>
      <AdminSectionHeader
        title="Chat models"
        icon={<MessagesSquare size={18} aria-hidden="true" />}
        caption="Choose which models people can pick in chat. They all use the saved DeepSeek key."
      />
      <Loaded read={read} loading="Loading chat models…" failed="Unable to load chat models.">
        {() => (
          <ul ref={list} className={styles.models}>
            {models.map((model) => (
              <ChatModelRow
                key={model.id}
                model={model}
                saving={isSaving}
                radioName={radioName}
                onChange={(changed) => edit(withChanged(models, changed))}
                onRemove={() => edit(models.filter((one) => one !== model))}
              />
            ))}
          </ul>
        )}
      </Loaded>
      <div className={styles.actions}>
        <Button
          variant="ghost"
          disabled={isSaving || !read.data}
          onClick={() => {
            // Renders the new row at once. With an ordinary update the list would still end with
            // the previous model here, and that model's name would be selected.
            flushSync(() => edit([...models, newModel()]));
            // Relies on new models being added at the end and on the label being the first input
            // in a row.
            const label = list.current?.lastElementChild?.querySelector('input');
            label?.focus();
            // What is typed now is its name.
            label?.select();
          }}
        >
          Add model
        </Button>
        <Button
          disabled={!(form.hasMore() || save.error) || !isComplete}
          loading={save}
          onClick={() => save.mutate({ from: form.from, to: form.draft })}
        >
          Save chat models
        </Button>
      </div>
      {save.isSuccess && !form.hasMore() && <Notice tone="success">Chat models saved.</Notice>}
      {failure && <Notice tone="error">{failure}</Notice>}
    </section>
  );
}

const none: readonly ChatModel[] = [];

/**
 * The id is made here, before the server knows the model, because rows are keyed and matched by
 * it. The model starts enabled but not as the default, so adding it leaves the current default
 * alone.
 */
const newModel = (): ChatModel => ({
  id: `ostrel-${randomId()}`,
  label: 'New model',
  provider: 'deepseek',
  provider_model: 'deepseek-flash',
  enabled: true,
  default: false,
});

/** There is only one default: setting a new one clears the old one. */
const withChanged = (models: readonly ChatModel[], changed: ChatModel) =>
  models.map((model) => {
    // Comes first, so that the clearing below does not touch the new default. If A is the default
    // and B arrives with `default: true`, B is kept as it came and A gets false; if B arrives with
    // only a new label, A is returned as it was.
    if (model.id === changed.id) return changed;
    return changed.default ? { ...model, default: false } : model;
  });
