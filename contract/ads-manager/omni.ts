/*
 * Describes one campaign run on several platforms, from the brief and choices it starts with to
 * the slots and channels it is read back with. `FORMAT_CATALOG` and `awaitsApproval` are the only
 * run-time values; the rest are types. An `Omni` lists its slots directly, and an `OmniDetail`
 * adds a channel per platform with its ad sets, slots and copy.
 */
import type { BudgetType, GeoSpec } from './creation.ts';
import type { Shape } from './media.ts';

export interface AdFormatOption {
  key: string;
  label: string;
  /** The media format of the platform that it is checked against. */
  format: string;
  /** None for an ad of words alone. */
  shape?: Shape;
}

/**
 * Keyed by platform and partial, so looking up a platform outside these four gives undefined. Two
 * entries can share a `format` and differ in `shape`, as Google's display pair does, so `key` is
 * what tells options apart.
 */
export const FORMAT_CATALOG: Partial<Record<string, AdFormatOption[]>> = {
  meta: [
    { key: 'meta_feed', label: 'Feed', format: 'feed', shape: 'square' },
    { key: 'meta_story', label: 'Stories & Reels', format: 'story', shape: 'vertical' },
  ],
  google: [
    { key: 'google_search', label: 'Search', format: 'search' },
    { key: 'google_landscape', label: 'Display 1.91:1', format: 'display', shape: 'landscape' },
    { key: 'google_square', label: 'Display 1:1', format: 'display', shape: 'square' },
  ],
  x: [{ key: 'x_post', label: 'Post', format: 'post', shape: 'landscape' }],
  linkedin: [{ key: 'linkedin_post', label: 'Feed post', format: 'single', shape: 'landscape' }],
};

/** What can still be changed on a draft. Its budget is in shillings, whatever the accounts' currencies. */
export interface OmniBrief {
  name: string;
  brief: string;
  objective: string;
  budgetTzs: number;
  budgetType: BudgetType;
  geoLocations: string[];
  geoSpec: GeoSpec;
}

/**
 * `accountsByPlatform` maps a platform to a single account id, so one campaign uses at most one
 * account on each.
 */
export interface OmniChoices {
  platforms: string[];
  accountsByPlatform: Record<string, string>;
  formats: string[];
  mediaIds: string[];
  copyText: string;
}

/**
 * Here every choice is required, whereas the request that creates a campaign accepts them in part.
 */
export interface CreatorPayload extends OmniBrief, OmniChoices {
  language: string;
  adAccountId: string;
  platform: string;
}

export interface FormatSlot {
  slotKey: string;
  placement: string;
  requirement: string;
  note?: string | undefined;
  /** Anything but `ok` needs review. */
  status: string;
  mediaId?: string | undefined;
  headline?: string;
  primaryText?: string;
}

/**
 * The brief's fields may be missing on a stored campaign, except `name`, which is declared again
 * to make it required.
 */
export interface Omni extends Partial<OmniBrief> {
  omniId: string;
  name: string;
  status: string;
  platforms?: string[];
  formatSlots?: FormatSlot[];
  createdAt?: string;
}

/**
 * A `partial` campaign still counts as waiting, just as a draft does.
 */
export const awaitsApproval = ({ status }: Omni) => status === 'draft' || status === 'partial';

interface ChannelAd {
  name: string;
  status?: string;
  creative?: { mediaIds?: string[]; copyVariantIds?: string[] };
}

export interface OmniChannel {
  platform: string;
  status: string;
  reason?: string | undefined;
  /**
   * Each entry wraps the ad set beside its ads, so its name is at `adSets[0].adSet.name`.
   */
  adSets?: { adSet: { name: string; status?: string }; ads?: ChannelAd[] }[];
  slots?: FormatSlot[];
  copy?: { headline?: string; primaryText?: string }[];
}

export interface OmniDetail {
  omni: Omni;
  channels?: OmniChannel[];
}
