/*
 * Declares the forms that can be created from any tab and turns them into page actions.
 * `CREATE_GROUPS` is the one table behind them: `createGroups` gives its labels to the menus,
 * `PHONE_RAIL` takes its keys, and `actionOf` wraps its entries for `PAGE_ACTIONS`, where two
 * report actions are added by hand. Running an entry asks about open forms if the tab has to
 * change, shows that tab, and then opens the form. The dialogs are imported when an action runs,
 * which keeps them out of the first load.
 */
import {
  CalendarPlus,
  ChartColumn,
  CircleCheck,
  CreditCard,
  Download,
  FolderPlus,
  House,
  KeyRound,
  Landmark,
  type LucideIcon,
  Mail,
  MessageCircle,
  Package,
  PartyPopper,
  Receipt,
  Sheet,
  Upload,
  UserPlus,
  UsersRound,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import type { Label, PageAction } from '#shell/page-declaration.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { eventList } from '../event-data.ts';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';

/**
 * One row of the table. `label` is a function, so that its word follows the page's language, and
 * an entry without `tab` opens over whichever tab is showing.
 */
interface CreateEntry {
  key: string;
  label: Label;
  icon: LucideIcon;
  /** The tab that the form belongs to, and the part of it. */
  tab?: string;
  section?: string;
  open: () => Promise<unknown>;
}

/**
 * Entries that fetch a file and open no form. They are left out of the phone rail and marked as
 * not linkable.
 */
const DOWNLOADS = new Set(['sample', 'export']);

/**
 * Shared by the bundle and card batch entries. Importing the same module again returns the one
 * already loaded.
 */
const planDialogs = () => import('../preparations/plan-dialogs.tsx');

/**
 * The order counts: the menus list groups and items as they stand here, and the phone rail
 * follows. Keys must be unique across all groups, because `Object.fromEntries` below lets a later
 * duplicate replace an earlier one.
 */
const CREATE_GROUPS: { head: Label; items: CreateEntry[] }[] = [
  {
    head: TAB_NAMES.guests,
    items: [
      {
        key: 'new-guest',
        label: EVENT_WORDS.guest,
        icon: UserPlus,
        tab: 'guests',
        open: async () => (await import('../guests/guest-dialog.tsx')).showAddGuest(),
      },
      {
        key: 'new-group',
        label: () => lang('Guest group', 'Kundi la waalikwa'),
        icon: FolderPlus,
        tab: 'guests',
        open: async () => (await import('../guests/bulk-actions.tsx')).showAddGuestGroup(),
      },
      {
        key: 'import-guests',
        label: () => lang('Import guests', 'Ingiza waalikwa'),
        icon: Upload,
        tab: 'guests',
        open: async () => (await import('../guests/import-dialog.tsx')).showImport(),
      },
      {
        key: 'sample',
        label: () => lang('Import sample', 'Sampuli ya kuingiza'),
        icon: Sheet,
        // There is no `tab`, so the download starts in place and does not ask about open forms.
        open: async () => (await import('../guests/import-dialog.tsx')).downloadSample(),
      },
      {
        key: 'export',
        label: () => lang('Export Excel', 'Pakua Excel'),
        icon: Download,
        open: async () => (await import('../guests/guest-export.ts')).exportAllGuests(),
      },
    ],
  },
  {
    head: () => lang('Money', 'Fedha'),
    items: [
      {
        key: 'new-payment',
        label: () => lang('Payment', 'Malipo'),
        icon: CreditCard,
        tab: 'payments',
        open: async () => (await import('../payments/payment-dialog.tsx')).showPayment(),
      },
      {
        key: 'new-family-payment',
        label: () => lang('Family payment', 'Malipo ya familia'),
        icon: House,
        tab: 'familia',
        open: async () => (await import('../family/family-payment-dialog.tsx')).showFamilyPayment(),
      },
      {
        key: 'new-expense',
        label: () => lang('Expense', 'Matumizi'),
        icon: Receipt,
        tab: 'matumizi',
        open: async () => (await import('../expenses/expense-dialog.tsx')).showExpense(),
      },
      {
        key: 'new-payment-option',
        label: () => lang('Payment option', 'Njia ya malipo'),
        icon: Landmark,
        tab: 'payment-options',
        open: async () => (await import('../payment-options/option-dialog.tsx')).showPaymentOption(),
      },
    ],
  },
  {
    head: TAB_NAMES.preparations,
    items: [
      {
        key: 'new-activity',
        label: EVENT_WORDS.activity,
        icon: CircleCheck,
        tab: 'maandalizi',
        section: 'checklist',
        // `forDialog` may yield nothing, and then the action ends without a drawer.
        open: async () => (await forDialog(import('../preparations/activity-drawer.tsx')))?.showActivity({}),
      },
      {
        key: 'new-meeting',
        label: () => lang('Meeting', 'Kikao'),
        icon: CalendarPlus,
        tab: 'maandalizi',
        section: 'meetings',
        open: async () => (await forDialog(import('../meetings/meeting-dialog.tsx')))?.showMeeting({}),
      },
      {
        key: 'new-bundle',
        label: () => lang('Bundle', 'Kifurushi'),
        icon: Package,
        tab: 'maandalizi',
        section: 'bundles',
        open: async () => (await planDialogs()).showBundle(),
      },
      {
        key: 'new-card-batch',
        label: () => lang('Card batch', 'Fungu la kadi'),
        icon: Mail,
        tab: 'maandalizi',
        section: 'cards',
        open: async () => (await planDialogs()).showCardBatch(),
      },
    ],
  },
  {
    head: () => lang('Manage', 'Usimamizi'),
    items: [
      {
        key: 'new-committee',
        label: () => lang('Committee', 'Kamati'),
        icon: UsersRound,
        tab: 'committees',
        open: async () => (await import('../committees/committee-dialogs.tsx')).showAddCommittee(),
      },
      {
        key: 'new-admin',
        label: () => lang('Admin', 'Msimamizi'),
        icon: KeyRound,
        tab: 'admins',
        open: async () => (await import('../admins/admin-dialog.tsx')).showAddAdmin(),
      },
      {
        key: 'new-event',
        label: EVENT_WORDS.newEvent,
        icon: PartyPopper,
        // `void` drops what `showNewEvent` returns, so the action is done as soon as the form is
        // called up. The other entries return their result, and `run` waits for it where it is a
        // promise.
        open: async () => void (await import('../settings/event-form.tsx')).showNewEvent(),
      },
    ],
  },
];

/** The create menu, in the page's language. */
export function createGroups() {
  // Leaves out `open`, so a menu can start a form only by its key, through the page action and its
  // check for open forms.
  return CREATE_GROUPS.map(({ head, items }) => ({
    head: head(),
    items: items.map(({ key, label, icon }) => ({ key, label: label(), icon })),
  }));
}

/**
 * Also true while the list is loading, as `undefined` is not 0. Only a list that has loaded empty
 * hides the actions.
 */
const mayHaveEvent = () => eventList.data?.length !== 0;

function actionOf({ key, label, icon, tab, section, open }: CreateEntry, head: Label): [string, PageAction] {
  async function run() {
    // An entry with a `section` navigates even within its own tab, since another part of it may be
    // showing. On the guests tab `new-guest` stays in place, while `new-meeting` shows its section
    // even from `maandalizi`.
    const staysInPlace = !tab || (tab === activeSection.peek() && !section);
    // Asked before the tab changes, so that a refusal leaves both the tab and the open form as
    // they were.
    if (!staysInPlace && !(await mayLeaveForms())) return;
    if (tab) showSection(tab, { section });
    await open();
  }
  // A new event is the one form that needs no event to exist, so it gets no condition.
  const visible = key === 'new-event' ? undefined : mayHaveEvent;
  const action = {
    label,
    icon,
    run,
    visible,
    linkable: !DOWNLOADS.has(key),
    // A getter, so that the heading is read anew in the current language: in English
    // `new-family-payment` gives "new family payment" and "money".
    get keywords() {
      return [key.replaceAll('-', ' '), head().toLowerCase()];
    },
  };
  return [key, action];
}

const entries = CREATE_GROUPS.flatMap((group) => group.items);

/**
 * Keeps the table's order, minus the downloads.
 */
export const PHONE_RAIL = entries.map(({ key }) => key).filter((key) => !DOWNLOADS.has(key));

/**
 * The table's entries are spread first, so an entry that reused one of the two keys below would be
 * replaced by it.
 */
export const PAGE_ACTIONS: Record<string, PageAction> = {
  ...Object.fromEntries(CREATE_GROUPS.flatMap(({ head, items }) => items.map((entry) => actionOf(entry, head)))),
  'wa-report': {
    label: EVENT_WORDS.sendReport,
    icon: MessageCircle,
    keywords: ['ripoti', 'report', 'whatsapp', 'share'],
    visible: mayHaveEvent,
    linkable: true,
    run: async () => (await forDialog(import('../sharing/share-report.tsx')))?.showShareReport('share'),
  },
  reports: {
    label: () => lang('Reports & Excel', 'Ripoti na Excel'),
    icon: ChartColumn,
    keywords: ['ripoti', 'report', 'excel', 'pakua', 'export'],
    run: () => showSection('reports'),
  },
};
