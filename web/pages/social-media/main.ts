/*
 * Declares the social media module to the shell: its sections, its actions, its phone home screen
 * and what runs at start. The section views, the record search and the home figures are imported
 * inside functions, so their code is fetched only when the shell calls for it. The inbox store is
 * imported directly, because the unread badge needs it before the inbox is opened. Sections and
 * the phone rail refer to actions by their key, so a renamed action must be renamed there too.
 * Labels are functions, which lets the language be read at the time of the call.
 */
import {
  Briefcase,
  CalendarDays,
  ChartColumn,
  FileText,
  Images,
  Inbox,
  LayoutDashboard,
  Link2,
  MessageCircle,
  Send,
  SquarePen,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { smOpenConnectProfileModal, smOpenPublishModal, smOpenWhatsAppCompose } from './frame/openers.ts';
import { HealthBanner, PageBar } from './frame/page-bar.tsx';
import { landingSection, startUp } from './frame/start-up.ts';
import { unreadCount } from './inbox/inbox-store.ts';
import { clients } from './social-data.ts';

startModulePage({
  module: 'social-media',
  defaultSection: landingSection,
  sections: [
    {
      id: 'overview',
      label: WORDS.overview,
      icon: LayoutDashboard,
      view: () => import('./overview/overview.tsx'),
    },
    {
      id: 'compose',
      // Named on this section alone; the calendar and the library after it carry no group of their
      // own, so mind the order when moving sections.
      group: () => lang('Publishing', 'Uchapishaji'),
      label: () => lang('Compose', 'Andika'),
      icon: SquarePen,
      view: () => import('./publishing/composer.tsx'),
    },
    {
      id: 'calendar',
      label: () => lang('Calendar', 'Kalenda'),
      icon: CalendarDays,
      createAction: 'smOpenPublishModal',
      // The createAction above is a key of the actions object below.
      view: () => import('./calendar/calendar.tsx'),
    },
    {
      id: 'library',
      label: () => lang('Media', 'Picha na video'),
      icon: Images,
      view: () => import('./media/media-library.tsx'),
    },
    {
      id: 'inbox',
      group: () => lang('Audience', 'Hadhira'),
      label: () => lang('Inbox', 'Kikasha'),
      icon: Inbox,
      // A count of zero becomes undefined, so the badge gets no value instead of a 0.
      badge: () => unreadCount.value || undefined,
      view: () => import('./inbox/inbox.tsx'),
      isMainList: true,
      firstReads: [
        '/social-media/inbox?tenantId=:tenant',
        '/social-media/whatsapp/messages?tenantId=:tenant',
        '/social-media/connections?tenantId=:tenant',
      ],
    },
    {
      id: 'templates',
      label: () => lang('Templates', 'Violezo'),
      icon: FileText,
      keywords: ['whatsapp'],
      view: () => import('./whatsapp/template-list.tsx'),
    },
    {
      id: 'analytics',
      label: () => lang('Analytics', 'Takwimu'),
      icon: ChartColumn,
      view: () => import('./analytics/analytics.tsx'),
    },
    {
      id: 'agency',
      group: () => lang('Clients', 'Wateja'),
      label: () => lang('Agency', 'Wakala'),
      icon: Briefcase,
      view: () => import('./agency/agency.tsx'),
    },
  ],
  actions: {
    smOpenPublishModal: {
      label: () => lang('Create Post', 'Unda Chapisho'),
      icon: Send,
      linkable: true,
      // Wrapped so that nothing the shell may pass to run reaches the opener as an argument. The
      // two other openers are handed over as they are and would receive it.
      run: () => smOpenPublishModal(),
    },
    smOpenConnectProfileModal: {
      label: () => lang('Connect a profile', 'Unganisha akaunti'),
      icon: Link2,
      linkable: true,
      run: smOpenConnectProfileModal,
    },
    smOpenWhatsAppCompose: {
      label: () => lang('New WhatsApp message', 'Ujumbe mpya wa WhatsApp'),
      icon: MessageCircle,
      linkable: true,
      run: smOpenWhatsAppCompose,
    },
  },
  // The search code is imported on the first query; later calls get the same loaded module.
  searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
  phoneHome: {
    section: 'overview',
    rail: [
      { action: 'smOpenPublishModal', label: () => lang('Post', 'Chapisho') },
      { action: 'smOpenConnectProfileModal', label: () => lang('Profile', 'Akaunti') },
      { action: 'smOpenWhatsAppCompose', label: () => 'WhatsApp' },
    ],
    // Supplies the figures for the phone home screen, apart from the overview's own view.
    load: () => import('./overview/home-figures.ts'),
  },
  Banner: PageBar,
  bannerData: [clients],
  Notices: HealthBanner,
  onReady: startUp,
  published: () => import('./published.ts'),
  // A post names its branch, but nothing is listed by one.
  reloadData: () => undefined,
});
