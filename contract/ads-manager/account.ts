export const PLATFORMS = ['meta', 'google', 'x', 'linkedin'] as const;

const PLATFORM_LABEL = new Map([
  ['meta', 'Meta'],
  ['google', 'Google'],
  ['x', 'X'],
  ['linkedin', 'LinkedIn'],
]);

export const platformLabel = (platform = '') => PLATFORM_LABEL.get(platform) ?? platform;

/** What every request of the console carries. The client is there only while one is chosen. */
export interface AdsScope {
  tenantId: string;
  clientId?: string | undefined;
}

export interface Dated {
  createdAt?: string;
  updatedAt?: string;
}

export interface AdsConnection extends Dated {
  connectionId: string;
  platform: string;
  status: string;
  displayName?: string;
  accountHandle?: string;
  health?: string;
  /** Only from the local server: the page that plays the platform. */
  sandboxUrl?: string;
}

export interface AdAccount extends Dated {
  adAccountId: string;
  platform: string;
  externalAccountId?: string;
  /** Older replies name the platform's number so. */
  externalId?: string;
  name?: string;
  currency?: string;
  /** Absent counts as true. */
  canAdvertise?: boolean;
  /** `manager` or `not_enabled`. */
  statusNote?: string;
  connectionId?: string;
  /** Empty for the agency's own. */
  clientId?: string;
  fundingOk?: boolean;
  deliveryIssue?: { text: string };
}

export const canAdvertise = (account: AdAccount) => account.canAdvertise !== false;

export const externalIdOf = (account: AdAccount) =>
  account.externalAccountId || account.externalId || account.adAccountId;

export const accountName = (account: AdAccount) => account.name || account.externalAccountId || account.adAccountId;

export interface MetaPage {
  pageId?: string;
  id?: string;
  name?: string;
  category?: string;
  followersCount?: number;
  fanCount?: number;
  instagram?: { igUserId: string; username?: string; followersCount?: number; mediaCount?: number; reach7d?: number };
}

export interface MetaFeatureCheck {
  key?: string;
  label?: string;
  /** `ok`, `empty` or `skipped`; anything else is an error. */
  status: string;
  count?: number;
  message?: string;
  permissionHint?: string;
  code?: string | number;
}

export interface AdsLead extends Dated {
  platform: string;
  fullName?: string;
  email?: string;
  phone?: string;
  companyName?: string;
  formId?: string;
  formName?: string;
  createdTime?: string;
  crmLeadId?: string;
}
