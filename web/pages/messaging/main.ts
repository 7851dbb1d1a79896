/*
 * Declares the messaging page to startModulePage as one object: its sections, actions, phone home
 * layout, search and start-up hooks. The parts refer to each other by string, so a section id or
 * action key named in createAction, rail or tiles has to change in all those places together.
 * Screens, search and the dashboard figures come in through import() inside functions, which puts
 * off loading their code until the function is called. Labels are functions too, so lang runs when
 * a label is asked for and not while this module loads.
 */
import {
  Bell,
  BellRing,
  ChartColumn,
  FilePlus,
  FileText,
  Handshake,
  LayoutDashboard,
  List,
  Mail,
  MessageCircle,
  RefreshCw,
  Send,
  Tag,
  Upload,
  UserPlus,
  Users,
  Wallet,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import {
  openComposeSmsModal,
  openEmailAutomation,
  openMsgImportContacts,
  openNewCampaignModal,
  openNewTemplateModal,
  openSenderIdConfig,
  openSendNotificationModal,
} from './frame/openers.ts';
import { SenderBar } from './frame/sender-bar.tsx';

/**
 * The email form is imported inside the callback, so installing the lead view does not load it. A
 * missing email or name reaches prefillMsgEmail as an empty string.
 */
async function offerLeadView(): Promise<void> {
  const { installLeadView } = await import('#features/lead-view/lead-view.ts');
  installLeadView(async ({ email = '', name = '' }) =>
    (await import('./email/email-form.tsx')).prefillMsgEmail(email, name),
  );
}

/**
 * Waits for afterFirstReads so that ensuring the default templates does not start alongside the
 * page's first requests. If that wait rejects, the template module is not even imported.
 */
async function keepDefaultTemplates(): Promise<void> {
  await afterFirstReads();
  await (await import('./templates/templates.ts')).ensureDefaultTemplates();
}

startModulePage({
  module: 'messaging',
  sections: [
    {
      id: 'dashboard',
      group: () => lang('Bulk SMS', 'SMS kwa Wingi'),
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'sms',
      group: WORDS.send,
      // The createAction of this section must match a key in actions below, which holds the label
      // and the run function for it.
      label: () => lang('SMS Campaigns', 'Kampeni za SMS'),
      tileLabel: () => 'SMS',
      icon: Send,
      createAction: 'openNewCampaignModal',
      view: () => import('./campaigns/campaign-list.tsx'),
      isMainList: true,
      firstReads: ['/bulk-sms/campaigns?tenantId=:tenant'],
    },
    { id: 'email', label: WORDS.email, icon: Mail, view: () => import('./email/email-screen.tsx') },
    {
      id: 'automations',
      label: () => lang('Automations', 'Otomatiki'),
      icon: RefreshCw,
      createAction: 'openEmailAutomation',
      view: () => import('./automations/sequence-list.tsx'),
    },
    {
      id: 'whatsapp',
      label: () => 'WhatsApp',
      icon: MessageCircle,
      view: () => import('./whatsapp/whatsapp-screen.tsx'),
    },
    {
      id: 'contacts',
      group: () => lang('Audience', 'Walengwa'),
      // The wording of this section and the next overlaps: this one is labelled Contact Groups
      // with the tile Contacts, while new-contacts is labelled Contacts with the tile New
      // contacts. Go by the id when changing either.
      label: () => lang('Contact Groups', 'Makundi ya Anwani'),
      tileLabel: () => lang('Contacts', 'Mawasiliano'),
      icon: Users,
      view: () => import('./audience/group-cards.tsx'),
    },
    {
      id: 'new-contacts',
      label: () => lang('Contacts', 'Mawasiliano'),
      tileLabel: () => lang('New contacts', 'Mawasiliano mapya'),
      icon: UserPlus,
      view: () => import('./audience/contact-list.tsx'),
    },
    {
      id: 'templates',
      group: () => lang('Setup', 'Usanidi'),
      label: () => lang('Templates', 'Violezo'),
      icon: FileText,
      createAction: 'openNewTemplateModal',
      view: () => import('./templates/catalogue.tsx'),
    },
    {
      id: 'credits',
      label: () => lang('SMS Credits', 'Salio la SMS'),
      tileLabel: () => lang('SMS credits', 'Salio la SMS'),
      icon: Wallet,
      view: () => import('./credits/credits-screen.tsx'),
    },
    {
      id: 'logs',
      group: () => lang('Activity', 'Shughuli'),
      label: () => lang('SMS Log', 'Kumbukumbu za SMS'),
      tileLabel: () => lang('Logs', 'Kumbukumbu'),
      icon: List,
      view: () => import('./log/log-list.tsx'),
    },
    {
      id: 'reports',
      label: () => lang('Reports & Export', 'Ripoti na Uhamishaji'),
      tileLabel: WORDS.reports,
      icon: ChartColumn,
      view: () => import('./reports/report-screen.tsx'),
    },
    {
      id: 'goto:crm',
      group: () => 'CRM',
      label: () => lang('Open CRM', 'Fungua CRM'),
      tileLabel: () => lang('CRM', 'Wateja (CRM)'),
      icon: Handshake,
      // This entry has onSelect in place of view: choosing it goes to another page through
      // askAndGoTo, so there is no screen to import.
      onSelect: () => askAndGoTo('/crm/'),
    },
  ],
  actions: {
    openNewCampaignModal: {
      label: () => lang('New SMS campaign', 'Kampeni mpya ya SMS'),
      icon: Bell,
      linkable: true,
      run: openNewCampaignModal,
    },
    compose: { label: () => lang('Compose SMS', 'Andika SMS'), icon: Send, linkable: true, run: openComposeSmsModal },
    openSendNotificationModal: {
      label: () => lang('Send notification', 'Tuma taarifa'),
      icon: BellRing,
      linkable: true,
      run: openSendNotificationModal,
    },
    openNewTemplateModal: {
      label: () => lang('New template', 'Kiolezo kipya'),
      icon: FilePlus,
      linkable: true,
      run: openNewTemplateModal,
    },
    openEmailAutomation: {
      label: () => lang('Email automation', 'Barua pepe otomatiki'),
      icon: RefreshCw,
      linkable: true,
      // Wrapped so that openEmailAutomation gets no arguments, whatever run itself may be given.
      run: () => openEmailAutomation(),
    },
    openMsgImportContacts: {
      label: () => lang('Import contacts', 'Leta mawasiliano'),
      icon: Upload,
      linkable: true,
      run: openMsgImportContacts,
    },
    openSenderIdConfig: {
      label: () => lang('Sender ID', 'Jina la mtumaji'),
      icon: Tag,
      linkable: true,
      run: () => openSenderIdConfig(),
    },
  },
  // The first search imports the module; later ones reuse the loaded copy.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    // A rail entry below is either a bare action key or an object that can swap in a shorter
    // label, such as Campaign for New SMS campaign. Tiles list section ids in their own order,
    // which differs from the order of sections.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'openNewCampaignModal', label: () => lang('Campaign', 'Kampeni') },
      { action: 'compose', label: () => 'SMS' },
      { action: 'openSendNotificationModal', label: () => lang('Notification', 'Taarifa') },
      { action: 'openNewTemplateModal', label: () => lang('Template', 'Kiolezo') },
      'openEmailAutomation',
      'openMsgImportContacts',
      { action: 'openSenderIdConfig', noPlus: true },
    ],
    tiles: [
      'sms',
      'whatsapp',
      'email',
      'contacts',
      'new-contacts',
      'templates',
      'automations',
      'logs',
      'reports',
      'credits',
    ],
    moreTiles: ['goto:crm'],
  },
  Banner: SenderBar,
  // Starts both jobs at once, since neither needs the other's result. The combined promise rejects
  // as soon as one fails, but the other still runs on.
  onReady: () => Promise.all([keepDefaultTemplates(), offerLeadView()]),
  published: () => import('./published.ts'),
  // Nothing here belongs to a branch.
  reloadData: () => undefined,
});
