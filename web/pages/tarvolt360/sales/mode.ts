/*
 * Describes the sales mode as data: its sections, the forms it can create, its groups of settings
 * and the record types it searches. Screens are given as functions around a dynamic import, so a
 * screen's code loads only when its function is called. The parts are tied together by plain
 * strings, so a renamed form or section has to be changed wherever its name is repeated.
 */
import {
  Banknote,
  CalendarClock,
  Car,
  ChartColumn,
  FileSignature,
  HandCoins,
  LayoutDashboard,
  ListChecks,
  MessageSquare,
  TriangleAlert,
  Users,
} from 'lucide-preact';
import { WORDS, word } from '#ui/common-words.ts';
import { type FleetMode, form } from '../frame/fleet-mode.ts';
import { TRADE } from '../register/trade-words.ts';

/**
 * This heading and the next are each used twice, as a section `group` and as a heading under
 * `creates`, so that both places show the same words.
 */
const SELLING = word('Selling', 'Mauzo');
const COLLECTING = word('Collecting', 'Ukusanyaji');

/**
 * Form names must match the keys of `forms` in `forms.tsx`, and a `createAction` is such a name
 * with `new-` in front, as in `new-salesVehicle`. The last argument of `form`, where given, is the
 * id of a section here. The cash sale and the payment plan name no section.
 */
export const mode: FleetMode = {
  id: 'sales',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    {
      id: 'stock',
      label: word('Stock', 'Stoki'),
      icon: Car,
      group: SELLING,
      createAction: 'new-salesVehicle',
      view: () => import('./stock.tsx'),
    },
    {
      id: 'contracts',
      label: word('Contracts', 'Mikataba'),
      icon: FileSignature,
      createAction: 'new-salesAgreement',
      // Of the sections, only this one is marked as the main list and names a path for its first
      // reads.
      view: () => import('./contracts/contracts.tsx'),
      isMainList: true,
      firstReads: ['/tarvolt360/sales-agreements'],
    },
    { id: 'buyers', label: word('Buyers', 'Wanunuzi'), icon: Users, view: () => import('./contracts/buyers.tsx') },
    {
      id: 'collections',
      label: word('Collections', 'Makusanyo'),
      icon: HandCoins,
      group: COLLECTING,
      createAction: 'new-salesPayment',
      // `salesPayment` can be reached from this section's create action and from `creates` below.
      // Arrears differs: it has no create action, although the repossession form is filed under
      // it.
      view: () => import('./collections/collections.tsx'),
    },
    { id: 'arrears', label: TRADE.arrears, icon: TriangleAlert, view: () => import('./collections/arrears.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports.tsx') },
  ],
  creates: [
    {
      heading: SELLING,
      forms: [
        form('salesAgreement', TRADE.sellOnContract, FileSignature, 'contracts'),
        form('salesCash', TRADE.cashSale, Banknote),
        form('salesVehicle', word('Stock unit', 'Chombo cha kuuza'), Car, 'stock'),
        form('installmentPlan', word('Payment plan', 'Mpango wa malipo'), ListChecks),
      ],
    },
    {
      heading: COLLECTING,
      forms: [
        form('salesPayment', TRADE.receivePayment, HandCoins, 'collections'),
        form('repossession', word('Repossession notice', 'Notisi ya kurejesha chombo'), TriangleAlert, 'arrears'),
      ],
    },
  ],
  settings: [
    {
      id: 'schedule',
      label: word('Payment schedule', 'Ratiba ya malipo'),
      icon: CalendarClock,
      description: word(
        "How instalments are spread over time and how the contract price is set. A buyer's own terms can still differ.",
        'Jinsi marejesho yanavyopangwa na bei ya mkataba inavyowekwa. Masharti ya mnunuzi yanaweza kutofautiana.',
      ),
    },
    {
      id: 'recovery',
      label: word('Late payment & recovery', 'Ucheleweshaji na urejeshaji'),
      icon: TriangleAlert,
      description: word(
        'What happens when a buyer pays late: fees, default and repossession.',
        'Kinachotokea mnunuzi akichelewa: ada, kukiuka mkataba na kurejesha chombo.',
      ),
    },
    {
      id: 'contract',
      label: word('Contract & signatures', 'Mkataba na sahihi'),
      icon: FileSignature,
      description: word(
        'What the printed contract says and who signs it.',
        'Yaliyomo kwenye mkataba unaochapishwa, na anayeusaini.',
      ),
    },
    {
      id: 'plans',
      label: word('Payment plans', 'Mipango ya malipo'),
      icon: ListChecks,
      description: word(
        'Saved schedules you pick when adding a buyer.',
        'Ratiba zilizohifadhiwa, za kuchagua unapoongeza mnunuzi.',
      ),
    },
    {
      id: 'sms',
      label: word('Buyer SMS', 'SMS kwa wanunuzi'),
      icon: MessageSquare,
      description: word(
        'Messages to buyers and guarantors. Every message is off until you switch it on.',
        'Jumbe kwa wanunuzi na wadhamini. Kila ujumbe umezimwa hadi uuwashe.',
      ),
    },
  ],
  searched: ['sales_agreement', 'sales_vehicle', 'sales_payment'],
  // That module exports `figures`, which arranges the sales cards as a headline, a pill and a
  // ticker.
  phoneHome: () => import('./sales-cards.ts'),
};
