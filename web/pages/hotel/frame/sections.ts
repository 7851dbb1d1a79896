/*
 * Holds the table of hotel tabs and turns it into the list of sections a person may open.
 * hotelSections copies the table with an access check on each entry, or gives a lone lock screen
 * when no tab at all is open to them. Labels and groups are functions, so their text is worked out
 * when they are called and not when the module loads. Views are functions too, so a screen's
 * module is asked for only when its view is called. tabLabel gives screens their titles from the
 * same table.
 */
import {
  BedDouble,
  BedSingle,
  Bot,
  CalendarCheck,
  ChartColumn,
  Clock,
  LayoutDashboard,
  Lock,
  Martini,
  MessageSquareWarning,
  ReceiptText,
  ScrollText,
  ShieldCheck,
  ShoppingBag,
  Sparkles,
  Tags,
  Users,
  Utensils,
  Wrench,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { canAccessTab } from './access.ts';

/**
 * Shared by the food menu, drinks and shop items tabs, which all open the same screen. It is one
 * array and not three copies, so a read added here is added to all three tabs. The placeholder
 * :tenant stays in the text as it is and must be filled in by whoever makes the request.
 */
const MENU_READS = [
  '/hotel/shifts/current?tenantId=:tenant',
  '/manufacturing/actions?tenantId=:tenant&type=menu-item',
  '/manufacturing/actions?tenantId=:tenant&type=drink-item',
  '/manufacturing/actions?tenantId=:tenant&type=resale-item',
  '/manufacturing/actions?tenantId=:tenant&type=menu-group',
  '/manufacturing/actions?tenantId=:tenant&type=stock-receive',
];

/** In landing order. */
const TAB_SECTIONS: Section[] = [
  {
    id: 'overview',
    label: WORDS.overview,
    icon: LayoutDashboard,
    // Set only on the entry that begins a run. The entries after it name no group until
    // housekeeping names the next, so moving an entry across such a line changes which run it
    // stands in.
    group: () => lang('Front desk', 'Mapokezi'),
    view: () => import('../overview/overview.tsx'),
  },
  {
    id: 'stays',
    label: () => lang('Reservations', 'Nafasi'),
    icon: CalendarCheck,
    view: () => import('../stays/stay-list.tsx'),
    isMainList: true,
    firstReads: ['/hotel/reservations?tenantId=:tenant'],
    keywords: ['stays', 'bookings'],
    createAction: 'new-reservation',
  },
  { id: 'rooms', label: () => lang('Rooms', 'Vyumba'), icon: BedDouble, view: () => import('../rooms/room-board.tsx') },
  {
    id: 'folios',
    label: () => lang('Folios', 'Bili za wageni'),
    icon: ReceiptText,
    view: () => import('../folios/folio-list.tsx'),
  },
  {
    id: 'housekeeping',
    label: () => lang('Housekeeping', 'Usafi'),
    icon: Sparkles,
    group: () => lang('Upkeep', 'Utunzaji'),
    view: () => import('../upkeep/task-list.tsx'),
  },
  {
    id: 'maintenance',
    label: () => lang('Maintenance', 'Matengenezo'),
    icon: Wrench,
    view: () => import('../upkeep/ticket-list.tsx'),
  },
  {
    id: 'food-menu',
    firstReads: MENU_READS,
    label: () => lang('Food menu', 'Menyu ya chakula'),
    icon: Utensils,
    group: () => lang('Food & drink', 'Chakula na vinywaji'),
    // The import hands over no tab id, and drinks and shop items load this very module, so the
    // screen has to learn elsewhere which of the three it is showing.
    view: () => import('../menus/menu-screen.tsx'),
  },
  {
    id: 'drinks',
    firstReads: MENU_READS,
    label: () => lang('Drinks', 'Vinywaji'),
    icon: Martini,
    view: () => import('../menus/menu-screen.tsx'),
  },
  {
    id: 'shop-items',
    firstReads: MENU_READS,
    label: () => lang('Shop items', 'Bidhaa za duka'),
    icon: ShoppingBag,
    view: () => import('../menus/menu-screen.tsx'),
  },
  {
    id: 'guests',
    label: () => lang('Guests', 'Wageni'),
    icon: Users,
    group: () => lang('Guest care', 'Huduma kwa wageni'),
    view: () => import('../guests/guest-list.tsx'),
    createAction: 'new-guest',
  },
  {
    id: 'complaints',
    label: () => lang('Complaints', 'Malalamiko'),
    icon: MessageSquareWarning,
    view: () => import('../guests/complaint-list.tsx'),
  },
  {
    id: 'room-types',
    label: () => lang('Room types', 'Aina za vyumba'),
    icon: BedSingle,
    group: () => lang('Prices', 'Bei'),
    view: () => import('../rooms/room-type-list.tsx'),
  },
  {
    id: 'rate-plans',
    label: () => lang('Rate plans', 'Mipango ya bei'),
    icon: Tags,
    view: () => import('../rooms/rate-plan-list.tsx'),
  },
  {
    id: 'analytics',
    label: () => lang('Analytics', 'Takwimu'),
    icon: ChartColumn,
    group: () => lang('Management', 'Usimamizi'),
    view: () => import('../insights/analytics.tsx'),
    firstReads: [
      '/hotel/metrics/occupancy?tenantId=:tenant&from=:monthAgo&to=:today',
      '/hotel/metrics/adr?tenantId=:tenant&from=:monthAgo&to=:today',
      '/hotel/metrics/revpar?tenantId=:tenant&from=:monthAgo&to=:today',
      '/hotel/metrics/cancellation-rate?tenantId=:tenant&from=:monthAgo&to=:today',
      '/hotel/metrics/no-show-rate?tenantId=:tenant&from=:monthAgo&to=:today',
    ],
  },
  { id: 'ai-cpa', label: () => 'AI CPA', icon: Bot, view: () => import('../insights/snapshot-list.tsx') },
  { id: 'shifts', label: () => lang('Shifts', 'Zamu'), icon: Clock, view: () => import('../shifts/shift-list.tsx') },
  {
    id: 'audit-log',
    label: () => lang('Audit log', 'Kumbukumbu za ukaguzi'),
    icon: ScrollText,
    view: () => import('../insights/audit-log.tsx'),
  },
  {
    id: 'roles',
    label: () => lang('Roles', 'Majukumu'),
    icon: ShieldCheck,
    view: () => import('../roles/roles-screen.tsx'),
  },
];

/**
 * Kept out of the table, so it never counts as a tab when access is checked, and tabLabel does not
 * find it.
 */
const NO_ACCESS: Section = {
  id: 'no-access',
  label: () => lang('No hotel access', 'Huna ruhusa ya hoteli'),
  icon: Lock,
  view: () => import('./no-access.tsx'),
};

/**
 * Access is asked for twice. The first check runs at once and decides between the table and the
 * lock screen. The second runs whenever visible is called, so a single tab can come or go later,
 * while leaving the lock screen takes a new call of this function.
 */
export function hotelSections(): Section[] {
  if (!TAB_SECTIONS.some(({ id }) => canAccessTab(id))) return [NO_ACCESS];
  // The spread makes a new object for each section, so the shared table itself never gains a
  // visible check.
  return TAB_SECTIONS.map((section) => ({ ...section, visible: () => canAccessTab(section.id) }));
}

/**
 * Looks at the table alone and does not check access. An id that is not in it comes back
 * unchanged, so tabLabel('lobby') gives 'lobby'.
 */
export const tabLabel = (tab: string) => TAB_SECTIONS.find(({ id }) => id === tab)?.label() ?? tab;
