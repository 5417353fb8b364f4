/** The models that a provider is known to offer, by the provider's display name. */
export const providerModelDescriptions = {
  DeepSeek: [
    { id: 'deepseek-flash', description: 'Fast and low-cost. Default.' },
    { id: 'deepseek-v4-pro', description: 'Stronger reasoning, slower.' },
  ],
  Deepgram: [
    { id: 'nova-3', description: 'Best accuracy, multilingual. Default.' },
    { id: 'nova-3-medical', description: 'Tuned for medical vocabulary.' },
    { id: 'nova-2', description: 'Previous generation.' },
  ],
} as const;
