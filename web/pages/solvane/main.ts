import { effect } from '@preact/signals';
import {
  ChartColumn,
  CircleCheck,
  CreditCard,
  FileText,
  House,
  KeyRound,
  Landmark,
  LayoutDashboard,
  MessageSquareText,
  Phone,
  Ticket,
  Receipt,
  Settings,
  Sparkles,
  Users,
  UsersRound,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { activeSection } from '#core/page-navigation.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { worksOffline } from '#core/surface/connectivity.ts';
import { VexlaSolvaneAi } from '#features/assistant/host-page.ts';
import { askForMode, ModeSwitcher } from '#features/events-mode/events-mode.tsx';
import { isEventsProduct } from '#features/events-mode/events-product.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { discardWording } from '#ui/overlay/unsaved-guard.ts';
import { eventList, selectedEventId, workspace } from './event-data.ts';
import { isAccountOwner, openAiSolvane } from './frame/access.ts';
import { EventBar } from './frame/event-bar.tsx';
import { PAGE_ACTIONS, PHONE_RAIL } from './frame/page-actions.ts';
import { hasWaitingAdmissions, keptTitle } from './gate/kept-gate.ts';
import { TAB_NAMES } from './words.ts';

const TAB_KEY = 'solvane.tab';

const discardWords = discardWording.peek();
discardWording.value = () => ({
  ...discardWords(),
  message: lang(
    'You have unsaved changes. Close and discard them?',
    'Una mabadiliko ambayo bado hayajahifadhiwa. Funga na upoteze data?',
  ),
});
VexlaSolvaneAi.value = { canUse: isAccountOwner };

startModulePage({
  module: 'solvane',
  title: () => 'Vexla Events',
  defaultSection: readStored(TAB_KEY) ?? 'dashboard',
  sections: [
    {
      id: 'dashboard',
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      group: () => lang('Home', 'Nyumbani'),
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'guests',
      label: TAB_NAMES.guests,
      icon: Users,
      isMainList: true,
      firstReads: ['/solvane/events?tenantId=:tenant'],
      view: () => import('./guests/guest-list.tsx'),
    },
    { id: 'calls', label: TAB_NAMES.calls, icon: Phone, view: () => import('./calls/calls-screen.tsx') },
    { id: 'familia', label: TAB_NAMES.family, icon: House, view: () => import('./family/family-screen.tsx') },
    { id: 'payments', label: TAB_NAMES.payments, icon: CreditCard, view: () => import('./payments/payment-list.tsx') },
    {
      id: 'maandalizi',
      label: TAB_NAMES.preparations,
      icon: CircleCheck,
      view: () => import('./preparations/preparations-screen.tsx'),
    },
    { id: 'matumizi', label: TAB_NAMES.expenses, icon: Receipt, view: () => import('./expenses/expense-list.tsx') },
    {
      id: 'payment-options',
      label: TAB_NAMES.paymentOptions,
      icon: Landmark,
      view: () => import('./payment-options/option-list.tsx'),
    },
    { id: 'claims', label: TAB_NAMES.claims, icon: FileText, view: () => import('./claims/claim-list.tsx') },
    {
      id: 'invites',
      label: TAB_NAMES.invites,
      icon: Ticket,
      group: () => lang('Invites & SMS', 'Mialiko & SMS'),
      keywords: ['kadi', 'cards', 'gate', 'mlangoni'],
      view: () => import('./invites/invites-screen.tsx'),
    },
    { id: 'sms', label: () => 'SMS', icon: MessageSquareText, view: () => import('./event-sms/sms-screen.tsx') },
    {
      id: 'committees',
      label: TAB_NAMES.committees,
      icon: UsersRound,
      view: () => import('./committees/committee-list.tsx'),
    },
    {
      id: 'reports',
      label: WORDS.reports,
      icon: ChartColumn,
      group: () => lang('Manage', 'Usimamizi'),
      view: () => import('./reports/reports-screen.tsx'),
    },
    { id: 'admins', label: TAB_NAMES.admins, icon: KeyRound, view: () => import('./admins/admin-list.tsx') },
    { id: 'settings', label: WORDS.settings, icon: Settings, view: () => import('./settings/settings-screen.tsx') },
    { id: 'ai', label: () => 'AI Solvane', icon: Sparkles, onSelect: openAiSolvane },
  ],
  actions: PAGE_ACTIONS,
  plainIcons: true,
  solo: isEventsProduct,
  Banner: EventBar,
  bannerData: [eventList],
  TopBarControl: ModeSwitcher,
  searchScope: 'module',
  searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
  phoneHome: { section: 'dashboard', load: () => import('./dashboard/home-figures.ts'), rail: PHONE_RAIL },
  published: () => import('./published.ts'),
  onReady() {
    void askForMode();
    // The remembered event is read beside the list of events, not after it.
    const readWorkspace = () => void (selectedEventId.peek() && workspace.load());
    readWorkspace();
    void eventList.load().then(readWorkspace);
    activeSection.subscribe((id) => writeStored(TAB_KEY, id));
    effect(() => void (worksOffline.value = keptTitle(selectedEventId.value).read() !== null));
    if (hasWaitingAdmissions()) void import('./gate/device-roster.ts').then((gate) => gate.sendWaiting());
    if (window.vexlaSolvaneShell) void import('./frame/desktop-updates.ts').then((updates) => updates.followUpdates());
  },
});
