import type { ChatModel } from '#/api/chatModels.ts';
import { providerModelDescriptions } from '#/ui/aiModels/providerModelDescriptions.ts';

/** The model that answers: the requested one while it is available, else the default. */
export const effectiveModel = (models: readonly ChatModel[], id: string | undefined) =>
  models.find((model) => model.enabled && model.id === id) ??
  models.find((model) => model.enabled && model.default);

/** The name of the provider is redundant next to its logo. */
export const shortModelLabel = (label: string) => label.replace(/^deepseek\s+(?=\S)/i, '');

export function modelDescription(providerModel: string): string {
  const known = providerModelDescriptions.DeepSeek.find(({ id }) => id === providerModel);
  return known?.description.replace(' Default.', '') ?? 'Custom DeepSeek model';
}
