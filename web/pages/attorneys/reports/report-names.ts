/*
 * Holds the icon, name and one-line description of each report in English and Swahili, and turns
 * an entry into the look that screens display. The reports screen spreads that look into its
 * definitions, and the role builder takes just the label for its list of reports. Whether someone
 * may run a report is decided elsewhere, by the report rules.
 */
import {
  ArrowLeftRight,
  CalendarDays,
  Clock,
  Coins,
  FileText,
  Gauge,
  Gavel,
  Handshake,
  Hourglass,
  Landmark,
  type LucideIcon,
  Receipt,
  ReceiptText,
  RefreshCw,
  Scale,
  ShieldAlert,
  Users,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { ReportKey } from './report-rules.ts';

/**
 * Typed as a record over ReportKey, so a rule added without a name here, or a name left without a
 * rule, fails the type check. The order of the entries does not set the order on screen, which
 * follows the rules. Within a tuple position matters: icon, both names, then both descriptions.
 */
const NAMES: Record<
  ReportKey,
  [icon: LucideIcon, label: string, swahili: string, about: string, swahiliAbout: string]
> = {
  'hearings-week': [Gavel, 'Proceedings', 'Vikao', 'Court dates of the period', 'Tarehe za mahakama za kipindi'],
  wip: [
    Hourglass,
    'Work in progress',
    'Kazi isiyotozwa bado',
    'Unbilled time and expenses',
    'Muda na gharama zisizotozwa',
  ],
  utilization: [
    Gauge,
    'Lawyer utilization',
    'Matumizi ya muda wa mawakili',
    'Time worked by each lawyer',
    'Muda wa kila wakili',
  ],
  trust: [
    Landmark,
    'Trust summary',
    'Muhtasari wa amana',
    'Client money held, by case',
    'Pesa za wateja kwa kila shauri',
  ],
  'referral-roi': [
    Coins,
    'Referral ROI',
    'Faida ya uelekezaji',
    'Referrals and fees by partner',
    'Mashauri yaliyoelekezwa na ada kwa kila mshirika',
  ],
  'calendar-period': [CalendarDays, 'Bookings', 'Miadi', 'Proceedings and appointments', 'Vikao na miadi'],
  'matter-register': [
    Scale,
    'Case register',
    'Rejesta ya mashauri',
    'Every case and its status',
    'Kila shauri na hali yake',
  ],
  'client-roster': [Users, 'Client roster', 'Orodha ya wateja', 'Clients and their KYC', 'Wateja na KYC yao'],
  'party-register': [
    Handshake,
    'Party register',
    'Rejesta ya wahusika',
    'Everyone else on a case',
    'Wengine wote kwenye mashauri',
  ],
  'conflict-log': [
    ShieldAlert,
    'Conflict log',
    'Kumbukumbu za mgongano wa maslahi',
    'Checks and their results',
    'Ukaguzi na matokeo yake',
  ],
  'time-register': [
    Clock,
    'Time register',
    'Rejesta ya muda',
    'Time entries of the period',
    'Muda uliorekodiwa katika kipindi',
  ],
  'expense-register': [
    Receipt,
    'Expense register',
    'Rejesta ya gharama',
    'Case expenses of the period',
    'Gharama za mashauri za kipindi',
  ],
  'unpaid-invoices': [
    ReceiptText,
    'Unpaid invoices',
    'Ankara zisizolipwa',
    'What clients still owe',
    'Madeni ya wateja',
  ],
  'referral-pipeline': [
    ArrowLeftRight,
    'Referral pipeline',
    'Mwenendo wa uelekezaji',
    'Referrals sent and received',
    'Mashauri yaliyoelekezwa na kupokelewa',
  ],
  'diy-jobs': [FileText, 'Document requests', 'Maombi ya nyaraka', 'Orders of the legal shop', 'Oda za duka la sheria'],
  'compliance-renewals': [
    RefreshCw,
    'Compliance renewals',
    'Leseni na ritani za kuhuisha',
    'Due in the next 30 days',
    'Ndani ya siku 30 zijazo',
  ],
};

/**
 * Calls lang each time a look is requested, not once when the module loads, so the words are
 * chosen at the moment of display.
 */
export function reportLook(key: ReportKey) {
  const [icon, label, swahili, about, swahiliAbout] = NAMES[key];
  return { key, icon, label: lang(label, swahili), desc: lang(about, swahiliAbout) };
}
