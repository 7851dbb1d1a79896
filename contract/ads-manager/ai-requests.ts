/*
 * Types the questions and answers of the AI routes and merges them into the shared `Requests` map,
 * so it has no effect at run time. Proposals travel in two steps. A composed ad brings a `setup`
 * that can go on to `setup/apply` with an account and a campaign id for each platform, and a
 * drafted blueprint goes whole to `campaigns/from-blueprint`. The shapes that come back from the
 * AI are mostly optional, so a reader has to allow for gaps.
 */
import type { AudienceProposal } from './audience.ts';
import type { AdsWrite } from './console-requests.ts';
import type { CreativeInput, TargetingInput } from './creation.ts';
import type { AdsMedia, Shape } from './media.ts';
import type { CreatorPayload } from './omni.ts';

/** Only the local server's model says what it is. */
export interface SandboxNoted {
  sandboxNote?: string;
}

export interface Keyword {
  text: string;
  matchType?: string;
  isNegative?: boolean;
}

export interface CopyVariant {
  headline?: string;
  primaryText?: string;
  description?: string;
  callToAction?: string;
}

/**
 * Ad sets and copy variants have no ids here. An ad points to its ad set by `adSetIndex` alone, so
 * sorting or filtering `adSets` on the way to `from-blueprint` would shift what the numbers refer
 * to.
 */
export interface Blueprint {
  summary?: string;
  campaign?: { name?: string; objective?: string; budgetTzs?: number; budgetType?: string };
  adSets?: { name?: string; targeting?: TargetingInput }[];
  ads?: { name?: string; adSetIndex?: number; creative?: CreativeInput }[];
  copyVariants?: CopyVariant[];
  selectedCopyVariant?: number;
}

/**
 * Serves both as part of the reply to `compose` and as part of the body of `setup/apply`, so a
 * change here alters both ends.
 */
export interface SetUpProposal {
  audiences?: { platform: string; name: string; why?: string; type: string; tagNote?: string; pixelId?: string }[];
  /**
   * Stages have only names at this point. A `FunnelInput` also needs an id, an index, a pool
   * source and a pool target for each.
   */
  funnel?: { name: string; stages: { name: string }[] } | undefined;
  rules?: { name: string; why?: string }[];
}

export interface SetUpResult {
  name: string;
  /** `audience`, `funnel`, or anything else for a rule. */
  kind: string;
  /**
   * Success is told item by item, so one reply may hold both finished and failed parts.
   */
  ok: boolean;
  error?: string;
}

export interface ComposeQuestion {
  brief: string;
  url: string;
  objective: string;
  language: string;
  targets: { platform: string; channel?: string | undefined }[];
  businessName: string;
  budget?: number | undefined;
  currency?: string;
  mediaIds: string[];
  docNotes?: string[];
  links?: string[];
}

export interface ComposedAd extends SandboxNoted {
  /**
   * Keyed by plain strings, so the compiler accepts a key that the reply lacks. Check what a
   * look-up gives before using it.
   */
  copy?: Record<string, CreativeInput>;
  /** False for a plain starting text, when the AI could not be reached. */
  ai?: boolean;
  imageAi?: boolean;
  interests?: string[];
  keywords?: string[];
  links?: Record<string, { url: string; why?: string }>;
  setup?: SetUpProposal;
}

export interface PlatformIdeas {
  platform: string;
  accountName?: string;
  headlines?: string[];
  descriptions?: string[];
  texts?: string[];
  images?: { url: string; name?: string; width?: number; height?: number; ai?: boolean }[];
}

/**
 * Adds the optional sandbox note to a reply. Routes below that use `AdsWrite` directly do not
 * declare one.
 */
type Asks<Body, Reply> = AdsWrite<Body, Reply & SandboxNoted>;

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /ads-manager/ai/compose': Asks<ComposeQuestion, ComposedAd>;
    'POST /ads-manager/ai/image': Asks<{ prompt: string; shape: Shape }, { media?: AdsMedia }>;
    'POST /ads-manager/ai/platform-assets': AdsWrite<
      { adAccountIds: string[]; url: string; language: string; themes: string[] },
      { platforms?: PlatformIdeas[] }
    >;
    /** `accounts` and `campaigns` give an id for each platform. */
    'POST /ads-manager/ai/setup/apply': AdsWrite<
      SetUpProposal & { accounts: Record<string, string>; campaigns: Record<string, string> },
      { results?: SetUpResult[] }
    >;
    'POST /ads-manager/ai/research-audience': Asks<{ brief: string }, { audiences?: AudienceProposal[] }>;
    'POST /ads-manager/ai/research-keywords': Asks<{ brief: string; geo: string }, { keywords?: Keyword[] }>;
    'POST /ads-manager/ai/write-copy': Asks<
      Pick<CreatorPayload, 'platform' | 'objective' | 'brief' | 'language'> & { count: number },
      { variants?: CopyVariant[] }
    >;
    'POST /ads-manager/ai/blueprint': Asks<CreatorPayload, { blueprint?: Blueprint }>;
    'POST /ads-manager/campaigns/from-blueprint': AdsWrite<
      { userId: string; adAccountId: string; platform: string; blueprint: Blueprint },
      { campaignId?: string; campaign?: { campaignId?: string } }
    >;
  }
}
