/*
 * Maps the routes of the ads console to the types of what they take and answer, by merging them
 * into the shared `Requests` interface. Reads are built with `AdsRead`, which puts the tenant and
 * client scope in the query, and writes with `AdsWrite`, which puts it in the body. Other contract
 * modules reuse these two for their own routes. The small types at the top name the shapes that
 * recur among the entries, so changing one of them changes several routes.
 */
import type { AgencyClient, AgencyPackage, AsListed, ClientBill, ClientInput, PackageInput } from '../agency/agency.ts';
import type { Listed } from '../requests.ts';
import type { AdAccount, AdsConnection, AdsLead, AdsScope, MetaFeatureCheck, MetaPage } from './account.ts';
import type {
  ActivityEntry,
  AutomationRule,
  BrandBrief,
  Funnel,
  FunnelInput,
  Recommendation,
  RuleInput,
  TrackingInput,
  TrackingObject,
} from './automation.ts';
import type { Ad, AdSet, Campaign, Targeting } from './campaign.ts';
import type { InsightPeriod, InsightRow, MetricCatalogue } from './insight.ts';

/**
 * `Query` defaults to `unknown`, which vanishes in an intersection, so a read without filters asks
 * for the scope alone: a `tenantId` and perhaps a `clientId`.
 */
export type AdsRead<Reply, Query = unknown> = { query: AdsScope & Query; reply: Reply };
/**
 * With one argument the reply stays `unknown`, and a caller cannot read fields from it without
 * narrowing. `AdsWrite<{ budgetTzs: number }>` thus takes the scope and a budget, and promises
 * nothing about the answer.
 */
export type AdsWrite<Body = unknown, Reply = unknown> = { body: AdsScope & Body; reply: Reply };
/**
 * A mark on the entry itself, beside its query or body and its reply; it is not a field that
 * travels in either.
 */
type OwnPath = { own: true };

/**
 * Used in replies only: the server tells it, and a caller cannot ask for it. It may be absent, so
 * test for true.
 */
type DryRun = { dryRun?: boolean };
/**
 * Shared by campaigns, ad sets, ads and rules. Funnels have `running` in place of `active`, so
 * this type does not fit their status route.
 */
type Switch = { status: 'active' | 'paused' };
/**
 * Built on `AdsWrite`, so these DELETE requests carry their scope in the body and not in the
 * query.
 */
type Removal = AdsWrite<unknown, { onPlatform?: boolean }>;
/**
 * Starts a sign-in at a platform. `connection-intents` adds which platform it is, while the X
 * route needs no such field because its path says so.
 */
type SignIn = { userId: string; client?: 'desktop'; appLink?: boolean };

/**
 * An ad set with its ads nested below it, as the tree gives them. `ads` may be missing, which a
 * reader has to handle as well as an empty list.
 */
export interface AdSetBranch {
  adSet: AdSet;
  ads?: Ad[];
}

/**
 * Covers several forms of one reply. The ad sets come under `adsets` or `adSets`, and the ads
 * either inside each branch or in the flat `ads` list, so a reader must look in all these places
 * before taking a campaign to be empty.
 */
export interface CampaignDetail {
  campaign?: Campaign;
  /**
   * An item is either a branch or a bare ad set. The key `adSet` tells them apart, as only a
   * branch has it: `{ adSet: {...}, ads: [...] }` against `{ adSetId: '...', name: '...' }`.
   */
  adsets?: (AdSetBranch | AdSet)[];
  adSets?: (AdSetBranch | AdSet)[];
  /**
   * Each of these carries its `adSetId`, by which a flat list can be sorted under its ad sets.
   */
  ads?: Ad[];
}

export interface StoryInput {
  adAccountId: string;
  name: string;
  /**
   * Sent together with `currency`, so the name does not settle the unit of the amount.
   */
  budgetTzs: number;
  currency: string;
  /**
   * On the scale of `Journey.threshold`: 3 is three seconds, while 50 is half of the video.
   */
  threshold: number;
  retentionDays: number;
  targeting: Targeting;
  /**
   * Steps have no index, so their order in the list is all that tells the sequence. Each takes
   * exactly one medium, unlike a `Creative`, which may hold several.
   */
  steps: { mediaId: string; headline: string; primaryText: string; destinationUrl?: string; callToAction?: string }[];
}

declare module '#contract/requests.ts' {
  // Some routes build on the answers of others. A connection intent answers with an
  // `authorizationUrl`, either at the top or inside `prompt`. Confirming takes either `confirm` or
  // `code` and gives the `connectionId`, which syncing accounts and leads then needs. Journeys
  // that are made here are published and synced by their `pipelineId`, and publishing tells how
  // many parts are wired out of the total.
  interface Requests {
    'GET /ads-manager/platforms': AdsRead<Listed<'platforms?', string>>;
    'GET /ads-manager/connections': AdsRead<Listed<'connections?', AdsConnection>>;
    'POST /ads-manager/connections/check': AdsWrite<unknown, Listed<'connections?', AdsConnection>>;
    /** Production: whoever refuses access at the platform comes back with `error=access_denied` in the page's address. */
    'POST /ads-manager/connection-intents': AdsWrite<
      SignIn & { platform: string },
      { authorizationUrl?: string; prompt?: { authorizationUrl?: string } }
    >;
    'POST /ads-manager/x/ads-authorize': AdsWrite<SignIn, { authorizationUrl?: string }>;
    'POST /ads-manager/connections/confirm': OwnPath &
      AdsWrite<{ confirm: string } | { code: string }, { connectionId: string }>;
    'GET /ads-manager/accounts': AdsRead<Listed<'accounts?', AdAccount>>;
    'POST /ads-manager/accounts/sync': AdsWrite<
      { connectionId: string },
      { accounts?: AdAccount[]; elsewhere?: number }
    >;
    'POST /ads-manager/accounts/:adAccountId/client': OwnPath & AdsWrite<{ assignTo: string }>;
    'GET /ads-manager/meta/features': AdsRead<
      { apiVersion?: string; generatedAt?: string; checks?: MetaFeatureCheck[] },
      { connectionId: string; adAccountId?: string | undefined }
    >;
    'GET /ads-manager/meta/identity': AdsRead<
      Listed<'pages?', MetaPage>,
      { connectionId: string; adAccountId?: string | undefined }
    >;
    'GET /ads-manager/leads': AdsRead<Listed<'leads?', AdsLead>>;
    'POST /ads-manager/leads/sync': AdsWrite<{ connectionId: string }, { created?: number; pushedToCrm?: number }>;

    'GET /ads-manager/tree': AdsRead<{ campaigns?: { campaign: Campaign; adSets?: AdSetBranch[] }[] }>;
    'GET /ads-manager/campaigns': AdsRead<Listed<'campaigns?', Campaign>>;
    'GET /ads-manager/campaigns/:id': AdsRead<CampaignDetail>;
    'POST /ads-manager/campaigns/:id/status': AdsWrite<Switch, DryRun>;
    'POST /ads-manager/adsets/:id/status': AdsWrite<Switch, DryRun>;
    'POST /ads-manager/ads/:id/status': AdsWrite<Switch, DryRun>;
    'POST /ads-manager/campaigns/:id/budget': AdsWrite<{ budgetTzs: number }>;
    'POST /ads-manager/adsets/:id/budget': AdsWrite<{ budgetTzs: number }>;
    'DELETE /ads-manager/campaigns/:id': Removal;
    'DELETE /ads-manager/adsets/:id': Removal;
    'DELETE /ads-manager/ads/:id': Removal;
    /** 409 while a client's campaign awaits approval. */
    'POST /ads-manager/campaigns/:id/launch': AdsWrite<
      unknown,
      Partial<Campaign> & DryRun & { mode?: string; live?: boolean }
    >;
    'POST /ads-manager/campaigns/:id/approve': AdsWrite;
    'POST /ads-manager/campaigns/:id/reject': AdsWrite;
    'GET /ads-manager/ads/:id/preview': OwnPath & AdsRead<{ body?: string }>;
    'POST /ads-manager/live/sync': AdsWrite<
      { adAccountId?: string | undefined },
      { campaigns?: number; adSets?: number; ads?: number }
    >;

    'GET /ads-manager/metrics-catalog': AdsRead<Partial<MetricCatalogue>>;
    'GET /ads-manager/insights': AdsRead<
      { insights?: InsightRow[]; periods?: InsightPeriod[] },
      Partial<Record<'platform' | 'externalAccountId' | 'since' | 'until', string | undefined>>
    >;
    'POST /ads-manager/insights/sync': AdsWrite<unknown, { synced?: number }>;

    'GET /ads-manager/rules': OwnPath & AdsRead<Listed<'rules?', AutomationRule>>;
    'POST /ads-manager/rules': OwnPath & AdsWrite<RuleInput>;
    'POST /ads-manager/rules/:ruleId/run': AdsWrite<unknown, { run?: { matched?: boolean; actionTaken?: string } }>;
    'POST /ads-manager/rules/:ruleId/status': AdsWrite<Switch>;
    'GET /ads-manager/recommendations': AdsRead<Listed<'recommendations?', Recommendation>>;
    'POST /ads-manager/recommendations/:recId/apply': AdsWrite;
    'POST /ads-manager/recommendations/:recId/dismiss': AdsWrite;

    'GET /ads-manager/tracking': AdsRead<Listed<'tracking?', TrackingObject>>;
    'POST /ads-manager/tracking': OwnPath & AdsWrite<TrackingInput>;
    'POST /ads-manager/tracking/:trackingId/events': AdsWrite<
      {
        /**
         * Every event has its own value and currency, so one batch may mix currencies, and an
         * amount cannot be left out.
         */
        events: { eventName: string; value: number; currency: string; eventSourceUrl: string }[];
        testEventCode?: string;
      },
      DryRun & { received?: number }
    >;

    'GET /ads-manager/pipelines': AdsRead<Listed<'pipelines?', Funnel>>;
    'POST /ads-manager/pipelines': AdsWrite<FunnelInput>;
    'POST /ads-manager/pipelines/:pipelineId/status': OwnPath & AdsWrite<{ status: 'running' | 'paused' }>;
    'POST /ads-manager/pipelines/:pipelineId/run': OwnPath & AdsWrite<unknown, { advanced?: number }>;
    'GET /ads-manager/pipelines/:pipelineId/events': OwnPath &
      AdsRead<Listed<'events?', { text: string; createdAt: string }>>;
    'POST /ads-manager/journeys/video-sequence': AdsWrite<StoryInput>;
    'POST /ads-manager/journeys/follow': OwnPath &
      AdsWrite<
        { name: string; url: string; adAccountIds: string[]; retentionDays: number },
        { items?: { platform: string; name: string; error?: string | undefined }[] }
      >;
    'POST /ads-manager/journeys/:pipelineId/publish': AdsWrite<unknown, { wired?: number; total?: number }>;
    'POST /ads-manager/journeys/:pipelineId/sync': AdsWrite<unknown, { contacts?: number; lists?: number }>;

    'GET /ads-manager/activity': AdsRead<Partial<Record<'activity' | 'events' | 'items', ActivityEntry[]>>>;
    'GET /ads-manager/brand-briefs': AdsRead<Listed<'briefs?', BrandBrief>>;
    'POST /ads-manager/brand-briefs': AdsWrite<
      Required<Omit<BrandBrief, 'brandBriefId'>> & { brandBriefId?: string | undefined }
    >;

    'GET /ads-manager/clients': AdsRead<Listed<'clients?', AsListed<AgencyClient, 'clientId'>>>;
    /**
     * Production: whoever is new to the customer book by this has the invoices that were typed to their name. A corrected
     * name follows as a firm client's does.
     */
    'POST /ads-manager/clients': AdsWrite<ClientInput>;
    'POST /ads-manager/clients/:id': AdsWrite<ClientInput> & { updates: boolean };
    'GET /ads-manager/clients/:id/bills': AdsRead<Listed<'bills?', ClientBill>>;
    'POST /ads-manager/clients/:id/invoice': AdsWrite;
    'POST /ads-manager/clients/:id/bill': AdsWrite<
      { packageId?: string | undefined },
      { checkoutUrl?: string | undefined }
    >;
    'GET /ads-manager/packages': OwnPath & AdsRead<Listed<'packages?', AsListed<AgencyPackage, 'packageId'>>>;
    'POST /ads-manager/packages': AdsWrite<PackageInput>;
    'POST /ads-manager/packages/:packageId': AdsWrite<PackageInput> & { updates: boolean };
    'DELETE /ads-manager/packages/:packageId': AdsWrite;
  }
}
