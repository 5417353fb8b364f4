/*
 * Checks which model answers a chat, and how models are labelled and described.
 */
import { expect, test } from 'vitest';
import type { ChatModel } from '#/api/chatModels.ts';
import { effectiveModel, modelDescription, shortModelLabel } from './records.ts';

test('a disabled or unknown model is replaced by the default', () => {
  const models = [
    { id: 'off', enabled: false, default: false },
    { id: 'deep', enabled: true, default: false },
    { id: 'fast', enabled: true, default: true },
  ] as ChatModel[];
  // In turn: available, disabled, unknown and not chosen. The last three get the enabled default.
  const chosen = ['deep', 'off', 'gone', undefined].map((id) => effectiveModel(models, id)?.id);
  expect(chosen).toEqual(['deep', 'fast', 'fast', 'fast']);
  expect(effectiveModel(models.slice(0, 1), 'off')).toBeUndefined();
});

test('labels and describes a model', () => {
  const labels = ['deepseek  V4', 'DeepSeek', 'DeepSeeker 2'];
  // The provider's name goes only before a space and more text, so "DeepSeek" alone and
  // "DeepSeeker 2" stay whole.
  expect(labels.map(shortModelLabel)).toEqual(['V4', 'DeepSeek', 'DeepSeeker 2']);
  expect(['deepseek-flash', 'nova-3'].map(modelDescription)).toEqual([
    'Fast and low-cost.',
    'Custom DeepSeek model',
  ]);
});
