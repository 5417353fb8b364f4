/*
 * Offers four fixed prompts as buttons and draws a brief splash for the one that was picked. The
 * list only hands the picked starter to `onPick`: sending its `prompt` and putting up the splash
 * are left to the caller. The splash then reports back through `onEnd` once its timer has run out.
 */
import { CalendarDays, ChefHat, CookingPot, type LucideIcon, Scale } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { durationTokens } from '#/ui/theme/tokenReferences.ts';
import styles from './starters.module.css';

export interface StarterPrompt {
  label: string;
  /** The message that it sends. */
  prompt: string;
  /**
   * The splash shows it, the list leaves it out.
   */
  caption: string;
  icon: LucideIcon;
}

/**
 * The list uses the label as its React key, so no two starters may share one.
 */
const starters: StarterPrompt[] = [
  {
    label: 'Plan my week',
    prompt: 'Help me plan my week. Ask about my tasks and priorities in a short form.',
    caption: 'Turn your priorities into a workable week.',
    icon: CalendarDays,
  },
  {
    label: 'Help me decide',
    prompt:
      'Help me make a decision. Ask about my options and priorities in a short form, then compare them.',
    caption: 'Compare the options that matter to you.',
    icon: Scale,
  },
  {
    label: 'Cook with what I have',
    prompt: 'What can I cook tonight with what I have?',
    caption: 'Find dinner in your current stock.',
    icon: CookingPot,
  },
  {
    label: 'Find a recipe',
    prompt: 'Help me find a recipe. Ask what I feel like cooking in a short form.',
    caption: 'Find something you’ll enjoy cooking.',
    icon: ChefHat,
  },
];

export function StarterList({ onPick }: { onPick: (starter: StarterPrompt) => void }) {
  return (
    <ul className={styles.list} aria-label="Suggestions">
      {starters.map((starter) => (
        <li key={starter.label}>
          <button type="button" className={styles.starter} onClick={() => onPick(starter)}>
            <starter.icon size={16} strokeWidth={1.75} aria-hidden="true" />
            {starter.label}
          </button>
        </li>
      ))}
    </ul>
  );
}

/** Shown for a moment between the greeting and the conversation. */
export function StarterSplash({ starter, onEnd }: { starter: StarterPrompt; onEnd: () => void }) {
  // The timer calls the newest `onEnd`, so a parent that passes a new function with each render
  // doesn't restart the wait.
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    const isStill = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    // `parseInt` drops the token's unit: "300ms" would give 300, but "0.3s" would give 0.
    const timer = setTimeout(() => end(), isStill ? 0 : Number.parseInt(durationTokens.slow, 10));
    // A splash that is removed early must not call `onEnd` any more.
    return () => clearTimeout(timer);
  }, []);
  return (
    <div className={styles.splash} role="status" aria-label="Starting conversation">
      <starter.icon size={40} strokeWidth={1.5} aria-hidden="true" />
      <strong>{starter.label}</strong>
      <span>{starter.caption}</span>
    </div>
  );
}
