import { createLucideIcon, Sparkles as GenericProviderGlyph } from 'lucide-react';

/** The logo of a model's provider, in the current text colour. */
export function ProviderGlyph({ provider, size = 16 }: { provider: string; size?: number }) {
  const Glyph = provider === 'deepseek' ? DeepSeekGlyph : GenericProviderGlyph;
  return <Glyph size={size} aria-hidden="true" />;
}

/** A tail going down into deep water. */
const DeepSeekGlyph = createLucideIcon('deepseek', [
  [
    'path',
    {
      key: 'tail',
      d: 'M9.5 15c.6-2.4.2-4.2-1.7-5.2C5.4 8.6 3.4 7 3 3.5c3.8-.2 7 .9 9 3.5 2-2.6 5.2-3.7 9-3.5-.4 3.5-2.4 5.1-4.8 6.3-1.9 1-2.3 2.8-1.7 5.2',
    },
  ],
  [
    'path',
    {
      key: 'water',
      d: 'M2 19.5c1.7 0 1.7 1 3.3 1s1.7-1 3.4-1 1.6 1 3.3 1 1.7-1 3.3-1 1.7 1 3.4 1 1.6-1 3.3-1',
    },
  ],
]);
