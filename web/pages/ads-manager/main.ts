/*
 * Describes the ads manager to the shared shell in a single `startModulePage` call: its sections,
 * the actions that create things, record search, the phone home, the banner and the start-up hook.
 * Section views, forms and search sit behind dynamic imports inside functions, so their modules
 * are requested when such a function runs and not when this one loads. Strings tie the parts
 * together: `createAction` and the phone rail name keys of `actions`. The only state kept here is
 * `mayCount`, which `onReady` sets after the first reads and the approvals badge consults.
 */
import { signal } from '@preact/signals';
import {
  Briefcase,
  ChartColumn,
  Crosshair,
  Funnel,
  Globe,
  History,
  Images,
  LayoutDashboard,
  Link2,
  Megaphone,
  Settings,
  ShieldCheck,
  Sparkles,
  UserPlus,
  Users,
  Wallet,
  Zap,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { clients, openRecommendations } from './ads-data.ts';
import { ADS_WORDS } from './frame/ads-words.ts';
import { ClientBar } from './frame/client-bar.tsx';
import { finishArrivingSignIn } from './frame/start-up.ts';

/**
 * Shared by the four platform children, so a change here reaches them all. `:tenant` is a literal
 * placeholder at this point; nothing in this module fills it in.
 */
const PLATFORM_READS = ['/ads-manager/connections?tenantId=:tenant'];

/** The sidebar counts what waits for approval once the page's own data is here. */
const mayCount = signal(false);

// A key under `actions` is used in up to three places: the key itself, a section's `createAction`
// and an entry in `phoneHome.rail`. Rename it in all of them together, since they are matched as
// plain strings: `pipeNew`, for example, occurs in all three.
startModulePage({
  module: 'ads-manager',
  sections: [
    {
      id: 'dashboard',
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      // `import()` gives a promise of the module. The first call fetches it and later calls get
      // the same module instance, so state at the top level of a view module outlives a change of
      // section.
      view: () => import('./dashboard/dashboard.tsx'),
      firstReads: [
        '/ads-manager/campaigns?tenantId=:tenant',
        '/ads-manager/accounts?tenantId=:tenant',
        '/ads-manager/metrics-catalog?tenantId=:tenant',
        '/ads-manager/insights?tenantId=:tenant',
        '/ads-manager/recommendations?tenantId=:tenant',
      ],
    },
    {
      id: 'campaigns',
      aliases: ['adsets', 'ads'],
      // Wrapped in a function so that `lang` chooses the language when the text is asked for. A
      // bare `lang(...)` here would fix the language at the moment this module loads. Labels such
      // as `ADS_WORDS.campaigns` are functions too and are handed over uncalled.
      group: () => lang('Advertise', 'Tangaza'),
      label: ADS_WORDS.campaigns,
      icon: Megaphone,
      createAction: 'AdsNewAd',
      view: () => import('./campaigns/campaign-list.tsx'),
      isMainList: true,
      firstReads: [
        '/ads-manager/tree?tenantId=:tenant',
        '/ads-manager/accounts?tenantId=:tenant',
        '/ads-manager/insights?tenantId=:tenant',
      ],
    },
    {
      id: 'omni',
      aliases: ['builder'],
      label: () => lang('Omnichannel', 'Majukwaa yote'),
      icon: Sparkles,
      view: () => import('./omni/omni-list.tsx'),
    },
    {
      id: 'audiences',
      label: () => lang('Audiences', 'Hadhira'),
      icon: Users,
      createAction: 'audNew',
      view: () => import('./audiences/audience-list.tsx'),
    },
    {
      id: 'creative',
      label: () => lang('Creative library', 'Maktaba ya picha'),
      icon: Images,
      // The `crUp` action imports this same module to open the file chooser, so the screen and the
      // action share one instance of it.
      view: () => import('./media/creative-library.tsx'),
    },
    {
      id: 'pipelines',
      // The id `pipelines` and the action key `pipeNew` differ from the wording and the folder,
      // which say funnels. Change the label freely, but treat the id and the key as identifiers.
      group: () => lang('Optimise', 'Boresha'),
      label: ADS_WORDS.funnels,
      icon: Funnel,
      keywords: ['journeys'],
      createAction: 'pipeNew',
      view: () => import('./funnels/funnel-list.tsx'),
    },
    {
      id: 'automations',
      label: () => lang('Rules', 'Kanuni'),
      icon: Zap,
      createAction: 'ruleNew',
      view: () => import('./rules/rule-list.tsx'),
    },
    {
      id: 'tracking',
      label: () => lang('Tracking', 'Ufuatiliaji'),
      icon: Crosshair,
      keywords: ['pixel'],
      view: () => import('./tracking/tracking.tsx'),
    },
    {
      id: 'approvals',
      label: ADS_WORDS.approvals,
      icon: ShieldCheck,
      // `mayCount` is tested first, so until it turns true `openRecommendations()` is not even
      // called. Afterwards three waiting recommendations give 3, while an empty list or data that
      // has not arrived gives undefined instead of 0, because of the `||`.
      badge: () => (mayCount.value && openRecommendations().data?.length) || undefined,
      firstReads: ['/ads-manager/recommendations?tenantId=:tenant'],
      view: () => import('./approvals/approvals.tsx'),
    },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports/reports.tsx') },
    {
      id: 'accounts',
      group: () => lang('Manage', 'Simamia'),
      label: ADS_WORDS.accounts,
      icon: Link2,
      view: () => import('./accounts/accounts.tsx'),
      firstReads: [
        '/ads-manager/platforms?tenantId=:tenant',
        '/ads-manager/connections?tenantId=:tenant',
        '/ads-manager/accounts?tenantId=:tenant',
      ],
    },
    {
      id: 'platforms',
      label: () => lang('Platforms', 'Majukwaa'),
      icon: Globe,
      keywords: ['leads'],
      children: [
        {
          id: 'meta',
          label: () => 'Meta',
          firstReads: PLATFORM_READS,
          // The four children load one view module and differ only in id and label. No platform is
          // passed to the view here, so the ids are what tells the pages apart.
          view: () => import('./platforms/platform-page.tsx'),
        },
        {
          id: 'google',
          label: () => 'Google',
          firstReads: PLATFORM_READS,
          view: () => import('./platforms/platform-page.tsx'),
        },
        {
          id: 'xads',
          label: () => 'X',
          firstReads: PLATFORM_READS,
          view: () => import('./platforms/platform-page.tsx'),
        },
        {
          id: 'linkedin',
          label: () => 'LinkedIn',
          firstReads: PLATFORM_READS,
          view: () => import('./platforms/platform-page.tsx'),
        },
      ],
    },
    {
      id: 'agency',
      label: () => lang('Agency', 'Wakala'),
      icon: Briefcase,
      createAction: 'clNew',
      view: () => import('./agency/agency.tsx'),
    },
    {
      id: 'billing',
      label: () => lang('Billing', 'Malipo'),
      icon: Wallet,
      view: () => import('./activity/billing.tsx'),
    },
    {
      id: 'activity',
      label: () => lang('Activity', 'Shughuli'),
      icon: History,
      view: () => import('./activity/activity.tsx'),
    },
    {
      id: 'settings',
      label: WORDS.settings,
      icon: Settings,
      keywords: ['team', 'brand voice'],
      view: () => import('./settings/settings.tsx'),
      firstReads: ['/auth/team/members?tenantId=:tenant', '/tenants/modules?tenantId=:tenant'],
    },
  ],
  actions: {
    AdsNewAd: {
      label: ADS_WORDS.newAd,
      icon: Megaphone,
      linkable: true,
      // The form's module is loaded first and its opener called after that. The returned promise
      // settles with the opener's result, and it rejects if the module cannot be loaded. The other
      // form actions follow the same pattern.
      run: async () => (await import('./create/create-flow.tsx')).openCreateFlow(),
    },
    audNew: {
      label: () => lang('New audience', 'Hadhira mpya'),
      icon: Users,
      linkable: true,
      run: async () => (await import('./audiences/audience-form.tsx')).openAudienceForm(),
    },
    crUp: {
      label: () => lang('Upload a picture or video', 'Pakia picha au video'),
      icon: Images,
      // The order matters: the section is switched before the import is awaited. Browsers open a
      // file chooser only shortly after a user gesture, so avoid adding slow steps ahead of the
      // last call. This is also the one action not marked `linkable`.
      async run() {
        // There the uploads show how far they are.
        showSection('creative');
        (await import('./media/creative-library.tsx')).chooseFilesForLibrary();
      },
    },
    pipeNew: {
      label: () => lang('New funnel', 'Mfumo mpya wa mauzo'),
      icon: Funnel,
      linkable: true,
      run: async () => (await import('./funnels/funnel-form.tsx')).openFunnelForm(),
    },
    ruleNew: {
      label: () => lang('New rule', 'Kanuni mpya'),
      icon: Zap,
      linkable: true,
      run: async () => (await import('./rules/rule-form.tsx')).openRuleForm(),
    },
    clNew: {
      label: () => lang('Add client', 'Ongeza mteja'),
      icon: UserPlus,
      linkable: true,
      run: async () => (await import('./agency/agency-actions.tsx')).editClient(),
    },
  },
  // Search code is loaded with the first query; later queries reuse the loaded module.
  searchRecords: async (query) => (await import('./campaigns/search-campaigns.ts')).searchCampaigns(query),
  phoneHome: {
    // Deferred like the views. The rail entries below carry labels of their own, mostly shorter
    // than those in `actions`, so a change of wording there does not reach the rail.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'AdsNewAd', label: ADS_WORDS.newAd },
      { action: 'audNew', label: () => lang('Audience', 'Hadhira') },
      { action: 'pipeNew', label: () => lang('Funnel', 'Mfumo wa mauzo') },
      { action: 'ruleNew', label: () => lang('Automation rule', 'Kanuni') },
      { action: 'crUp', label: () => lang('Creative', 'Picha / video') },
      { action: 'clNew', label: () => lang('Client', 'Mteja') },
    ],
  },
  Banner: ClientBar,
  bannerData: [clients],
  onReady() {
    // Deliberately not awaited: `onReady` returns the sign-in promise or value at once, and the
    // badge starts counting later, when the first reads are through.
    void afterFirstReads().then(() => (mayCount.value = true));
    return finishArrivingSignIn();
  },
  published: () => import('./published.ts'),
  // Ads belong to the company, not to a branch.
  reloadData: () => undefined,
});
