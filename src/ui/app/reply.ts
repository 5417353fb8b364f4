import type { ComponentType } from 'react';

/**
 * The cards that apps provide for the assistant's replies. Chat finds and validates the blocks in a
 * reply's tool steps; the app renders them. Each is loaded on demand, so render it inside a `Suspense`.
 */
export interface ReplyPieces {
  ShoppingThingBlock?: ComponentType<ShoppingThingBlockProps>;
  ShoppingMonthCard?: ComponentType<{ month: string; chat: true }>;
  CompanyTrackingCard?: ComponentType<CompanyTrackingCardProps>;
  /** The logo of the company with this id; `title` is shown until its name has loaded. */
  CompanyIcon?: ComponentType<{ uuid: string; title: string }>;
  WatchRecommendationCard?: ComponentType<{ card: WatchRecommendation }>;
}

export interface ShoppingThingBlockProps {
  block: ThingBlock;
  disabled: boolean;
}

export interface CompanyTrackingCardProps {
  /** That of its tool step. */
  id: string;
  block: CompanyTrackingBlock;
  disabled: boolean;
  /** Posts a text as the user's next message, and resolves to whether it was sent. */
  send?: ((text: string) => Promise<boolean>) | undefined;
  /** The texts of the user's messages after this reply. */
  later?: readonly string[] | undefined;
}

export type ShoppingBlock = ThingBlock | MonthBlock;

export interface ThingBlock {
  show: 'options' | 'lines' | 'purchase';
  thing_id: string;
  title: string;
  option_ids: string[];
}

export interface MonthBlock {
  show: 'month';
  /** The month's first day. */
  month: string;
}

export const companyShelves = [
  'undecided',
  'watch',
  'good_role',
  'need_job',
  'not_for_me',
] as const;
export type CompanyShelf = (typeof companyShelves)[number];

export type CompanyTrackingBlock = CompaniesBlock | SortingBlock | ShelvedBlock | BreakdownBlock;

export interface CompaniesBlock {
  kind: 'jobs_companies';
  title: string;
  why?: string | null;
  rule_uuid?: string | null;
  rule_name?: string | null;
  companies: { company_uuid: string; note?: string | null; ticked: boolean }[];
  offered_shelves: CompanyShelf[];
}

export interface SortingBlock {
  kind: 'jobs_sorting';
  title: string;
  companies: { company_uuid: string; note?: string | null; suggested_shelf: CompanyShelf }[];
}

export interface ShelvedBlock {
  kind: 'jobs_shelved';
  company_uuids: string[];
  shelf: CompanyShelf;
  why?: string | null;
  suggested_rule?: {
    name: string;
    looks_for: string;
    kind: 'never' | 'not_my_kind' | 'need_job';
  } | null;
}

export interface BreakdownBlock {
  kind: 'jobs_breakdown';
  shelf: CompanyShelf;
}

export interface WatchRecommendation {
  title: {
    name: string;
    kind: 'movie' | 'tv' | 'anime';
    year?: number | null;
    /** Like `source_url`, an http or https address. */
    cover_url?: string | null;
    source_url?: string | null;
    genres: string[];
    cast: string[];
  };
  reason: string;
  resolved: boolean;
}
