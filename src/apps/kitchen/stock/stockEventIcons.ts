import {
  ArrowRightLeft,
  CalendarX,
  CookingPot,
  Gift,
  type LucideIcon,
  Minus,
  Plus,
  Scale,
  Trash2,
} from 'lucide-react';
import type { StockEventKind } from './records.ts';

/** Used in the history, and for the actions that cause these events. */
export const stockEventIcons: Record<StockEventKind, LucideIcon> = {
  acquired: Plus,
  consumed: Minus,
  cooked: CookingPot,
  moved: ArrowRightLeft,
  adjusted: Scale,
  discarded: Trash2,
  expired: CalendarX,
  gifted: Gift,
};
