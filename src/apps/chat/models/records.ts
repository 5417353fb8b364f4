import type { ChatModel } from '#/api/chatModels.ts';
import { providerModelDescriptions } from '#/ui/aiModels/providerModelDescriptions.ts';

/** The model that answers: the one asked for while it is on offer, else the default. */
export const effectiveModel = (models: readonly ChatModel[], id: string | undefined) =>
  models.find((model) => model.enabled && model.id === id) ??
  models.find((model) => model.enabled && model.default);

/** Beside the provider's mark its name says nothing new. */
export const shortModelLabel = (label: string) => label.replace(/^deepseek\s+(?=\S)/i, '');

export function modelDescription(providerModel: string): string {
  const known = providerModelDescriptions.DeepSeek.find(({ id }) => id === providerModel);
  return known?.description.replace(' Default.', '') ?? 'Custom DeepSeek model';
}
