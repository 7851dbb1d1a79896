import type { AdAccount } from '#contract/ads-manager/account.ts';
import type { PlatformIdeas, SetUpProposal } from '#contract/ads-manager/ai-requests.ts';
import type { AdSet, Campaign } from '#contract/ads-manager/campaign.ts';
import type { BudgetPlan, BudgetType } from '#contract/ads-manager/creation.ts';
import type { MediaSpec } from '#contract/ads-manager/media-rules.ts';
import type { AdsMedia } from '#contract/ads-manager/media.ts';
import type { TargetingItem } from '#contract/ads-manager/targeting-requests.ts';
import { randomUuid } from '#core/uuid.ts';

export interface FlowOptions {
  /** A new campaign, an ad set for `campaignId`, or an ad for `adSetId`. */
  mode?: 'new' | 'adset' | 'ad';
  campaignId?: string;
  adSetId?: string;
}

export interface LocationChip {
  /** `country`, `region`, `city`, `place`, or a platform's own kind. */
  type: string;
  key: string;
  name: string;
  countryCode?: string | undefined;
}

/** Google uses the lists, the long headline and the name; the others one headline and one main text. */
export interface Words {
  headline: string;
  primary: string;
  headlines: string[];
  descriptions: string[];
  longHeadline: string;
  businessName: string;
}

export type Attachment =
  | { kind: 'document'; name: string; notes: string }
  | { kind: 'image' | 'video'; name: string; mediaId: string };

type ByPlatform<Value> = Partial<Record<string, Value>>;

export interface Draft extends Required<FlowOptions>, Words {
  draftId: string;

  objective: string;
  accountIds: string[];
  name: string;
  channels: string[];
  searchPartners: boolean;
  displayExpansion: boolean;
  appId: string;
  appStore: string;
  links: string[];
  linkBy: ByPlatform<string>;
  linkWhy: ByPlatform<string>;
  /** The site: the first link. */
  url: string;

  budget: string;
  budgetType: BudgetType;
  endDate: string;
  shareBudget: boolean;
  poolAuto: boolean;
  poolAmounts: ByPlatform<number>;
  plan?: BudgetPlan | undefined;
  budgetNote?: string;

  setName: string;
  geo: LocationChip[];
  ageMin: number;
  ageMax: number;
  gender: string;
  auto: boolean;
  audIds: string[];
  interests: TargetingItem[];
  locales: TargetingItem[];
  keywords: { text: string; matchType: string }[];
  kwMatch: string;
  facets: Record<string, TargetingItem[]>;
  /** The platform that the interests and languages are numbered by. */
  catalogue: string;
  placementMode: 'automatic' | 'manual';
  positions: Record<string, string[]>;

  layout: 'single' | 'carousel';
  mediaIds: string[];
  cards: { mediaId: string; headline: string; url: string }[];
  storyMediaId: string;
  slot: Partial<Record<string, string>>;
  cta: string;
  pageId: string;
  pageName?: string;
  igId: string;
  copy: ByPlatform<Words>;
  copyTab: string;
  metaAi: string[];
  gAuto: string[];

  brief: string;
  aiRefs: Attachment[];
  ai?: { imageAi?: boolean | undefined; sandboxNote?: string | undefined };
  aiTerms: string[];
  /** Which of the keywords the AI gave. */
  aiKeywords: string[];
  setup?: SetUpProposal | undefined;
  setupOff: Partial<Record<string, boolean>>;
  setupOpen?: boolean;
  sug?: PlatformIdeas[];
  /** For each platform, the account whose own tag is on the site. */
  tagOwners: Record<string, string>;
}

/** A draft beside the records that its ids name. Every rule reads this, and answers with the fields to change. */
export interface LoadedDraft extends Draft {
  accounts: readonly AdAccount[];
  campaign?: Campaign | undefined;
  adSet?: AdSet | undefined;
  library: readonly AdsMedia[];
  specs: readonly MediaSpec[];
  companyName: string;
}

export type DraftChange = Partial<Draft>;

export function freshDraft({ mode = 'new', campaignId = '', adSetId = '' }: FlowOptions = {}): Draft {
  return {
    draftId: randomUuid(),
    mode,
    campaignId,
    adSetId,
    objective: '',
    accountIds: [],
    name: '',
    channels: ['search'],
    searchPartners: false,
    displayExpansion: false,
    appId: '',
    appStore: 'google',
    links: [],
    linkBy: {},
    linkWhy: {},
    url: '',
    budget: '',
    budgetType: 'daily',
    endDate: '',
    shareBudget: true,
    poolAuto: true,
    poolAmounts: {},
    setName: '',
    geo: [],
    ageMin: 18,
    ageMax: 65,
    gender: 'all',
    auto: true,
    audIds: [],
    interests: [],
    locales: [],
    keywords: [],
    kwMatch: 'phrase',
    facets: {},
    catalogue: '',
    placementMode: 'automatic',
    positions: {},
    layout: 'single',
    mediaIds: [],
    cards: [],
    storyMediaId: '',
    slot: {},
    headline: '',
    primary: '',
    headlines: ['', '', ''],
    descriptions: ['', ''],
    longHeadline: '',
    businessName: '',
    cta: 'LEARN_MORE',
    pageId: '',
    igId: '',
    copy: {},
    copyTab: '',
    metaAi: [],
    gAuto: [],
    brief: '',
    aiRefs: [],
    aiTerms: [],
    aiKeywords: [],
    setupOff: {},
    tagOwners: {},
  };
}
