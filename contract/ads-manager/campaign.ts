import type { Dated } from './account.ts';

interface Place {
  key?: string;
  name?: string;
  countryCode?: string;
  radiusKm?: number;
}

export interface Targeting {
  ageMin?: number;
  ageMax?: number;
  genders?: string[];
  /** Country codes. `geoSpec` holds over them. */
  geoLocations?: string[];
  geoSpec?: {
    countries?: string[];
    regions?: Place[];
    cities?: Place[];
    customLocations?: (Place & { latitude?: number; longitude?: number })[];
  };
}

export interface Budgeted {
  /** Despite its name, whole units of the account's currency. */
  budgetTzs?: number;
  /** `daily` or `lifetime`. */
  budgetType?: string;
}

interface Deliverable extends Dated {
  name: string;
  status: string;
  adAccountId: string;
  /** The platform's own id, once it is published. */
  externalId?: string;
}

export interface Campaign extends Deliverable, Budgeted {
  campaignId: string;
  /** Absent counts as `meta`. */
  platform?: string;
  objective?: string;
  /** Google's network. */
  channel?: string;
  /** `campaign` or `adset`: which of them holds the budget. */
  budgetLevel?: string;
  endAt?: string;
  /** For a client's campaign: `pending`, `approved` or `rejected`. */
  approvalStatus?: string;
}

export interface AdSet extends Deliverable, Budgeted {
  adSetId: string;
  campaignId: string;
  targeting?: Targeting;
}

export interface Creative {
  layout?: string;
  headline?: string;
  primaryText?: string;
  destinationUrl?: string;
  callToAction?: string;
  mediaIds?: string[];
}

export interface Ad extends Deliverable {
  adId: string;
  adSetId: string;
  campaignId: string;
  creative?: Creative;
  deliveryIssues?: { summary: string }[];
}

export interface CampaignNode {
  campaign: Campaign;
  adsets: AdSet[];
  ads: Ad[];
}

export const platformOf = (record: { platform?: string }) => record.platform || 'meta';

export type DeliveryState = 'live' | 'paused' | 'draft' | 'archived';

export function statusKey(status = ''): DeliveryState {
  const word = status.toLowerCase();
  if (['active', 'running', 'enabled', 'live'].includes(word)) return 'live';
  if (['paused', 'inactive'].includes(word)) return 'paused';
  return ['archived', 'deleted', 'completed', 'rejected', 'failed', 'disapproved'].includes(word)
    ? 'archived'
    : 'draft';
}

export const isLive = ({ status }: { status: string }) => statusKey(status) === 'live';
