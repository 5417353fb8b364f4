/*
 * Keeps one table of icons and colours for the types of Health record, and derives the
 * `HealthType` union and the list of types from it. A new row therefore extends all three at once.
 */
import {
  Activity,
  ChartLine,
  Coffee,
  Droplet,
  Dumbbell,
  Footprints,
  Heart,
  HeartPulse,
  Moon,
  Pill,
  Zap,
} from 'lucide-react';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';

/** The icon and colour of each type of Health record, the same everywhere. */
export const healthTypeStyles = {
  episode: { icon: Zap, colour: colorTokens.danger },
  sleep: { icon: Moon, colour: colorTokens.category0 },
  heartRate: { icon: HeartPulse, colour: colorTokens.danger },
  steps: { icon: Footprints, colour: colorTokens.primary },
  water: { icon: Droplet, colour: colorTokens.info },
  coffee: { icon: Coffee, colour: colorTokens.warning },
  moment: { icon: Heart, colour: colorTokens.primary },
  level: { icon: Activity, colour: colorTokens.primary },
  medicine: { icon: Pill, colour: colorTokens.primary },
  trends: { icon: ChartLine, colour: colorTokens.primary },
  exercise: { icon: Dumbbell, colour: colorTokens.primary },
};

export type HealthType = keyof typeof healthTypeStyles;

/**
 * `Object.keys` returns plain strings, hence the cast. The order is that of the table, and the
 * app's index makes one breadcrumb icon from each entry.
 */
export const healthTypes = Object.keys(healthTypeStyles) as HealthType[];
