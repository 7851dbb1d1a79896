/*
 * Declares the clearing mode as plain data for the frame: its sections, the forms for creating
 * records, its settings groups and the record types it searches. Nothing is fetched or drawn here,
 * as each view is a function that imports its page when called. The parts refer to each other by
 * id, so a section id, a form's target and a settings id have to be changed together with whatever
 * names them.
 */
import {
  BadgeCheck,
  ChartColumn,
  ClipboardList,
  Coins,
  FileText,
  LayoutDashboard,
  Ship,
  Timer,
  UserCog,
  Users,
  Warehouse,
} from 'lucide-preact';
import { WORDS, word } from '#ui/common-words.ts';
import { type FleetMode, form } from '../frame/fleet-mode.ts';

/**
 * Used twice, as the group of a section and as the heading of a block of forms, so that both carry
 * the same words. The same holds for the next two.
 */
const SHIPMENTS = word('Shipments', 'Mizigo');
const CUSTOMS = word('Customs', 'Forodha');
const ACCOUNTS = word('Accounts', 'Hesabu');

/**
 * The last argument of form, where there is one, repeats a section id from above: a cargo permit
 * names "permits", a charge line "charges". A quotation names none. The settings ids g0 and g1 are
 * the keys under which settings.tsx keeps its screens, so renaming one here alone would leave it
 * without its screen.
 */
export const mode: FleetMode = {
  id: 'clearing',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    {
      id: 'jobs',
      label: word('Jobs', 'Kazi'),
      icon: Ship,
      group: SHIPMENTS,
      createAction: 'new-clearing',
      // The import runs when view is called, which keeps the page's code out of the first load.
      // The firstReads beside it cover the records of both registers on that page, jobs and
      // quotations; a register added there may need its path here.
      view: () => import('./jobs/jobs.tsx'),
      isMainList: true,
      firstReads: [
        '/tarvolt360/clearing-jobs',
        '/tarvolt360/clearing-quotations',
        '/tenants/settings?tenantId=:tenant',
      ],
    },
    { id: 'warehouse', label: word('Warehouse', 'Ghala'), icon: Warehouse, view: () => import('./jobs/warehouse.tsx') },
    {
      id: 'demurrage',
      label: word('Demurrage', 'Tozo za kuchelewa'),
      icon: Timer,
      // No group is given here or for the warehouse: a group stands only on the first section of
      // each run, so the order of the sections matters.
      view: () => import('./demurrage/demurrage.tsx'),
    },
    {
      id: 'documents',
      label: word('Documents', 'Nyaraka'),
      icon: FileText,
      group: CUSTOMS,
      // Five reads are listed, as against three for the jobs.
      view: () => import('./documents/documents.tsx'),
      firstReads: [
        '/tarvolt360/clearing-jobs',
        '/tarvolt360/customs-declarations',
        '/tarvolt360/customs-hs-lines',
        '/tarvolt360/clearing-charges',
        '/tarvolt360/clearing-packages',
      ],
    },
    {
      id: 'permits',
      label: word('Permits & bonds', 'Vibali na dhamana'),
      icon: BadgeCheck,
      // The folder does not tell the group: permits and reports both come from the compliance
      // folder, yet permits follow the customs documents and reports stand at the end, after the
      // accounts.
      view: () => import('./compliance/permits.tsx'),
    },
    {
      id: 'clients',
      label: word('Clients', 'Wateja'),
      icon: Users,
      group: ACCOUNTS,
      view: () => import('./accounts/clients.tsx'),
    },
    { id: 'charges', label: word('Charges', 'Tozo'), icon: Coins, view: () => import('./accounts/charges.tsx') },
    { id: 'agents', label: word('Agents', 'Mawakala'), icon: UserCog, view: () => import('./accounts/agents.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./compliance/reports.tsx') },
  ],
  creates: [
    {
      heading: SHIPMENTS,
      forms: [
        form('clearing', word('Clearing job', 'Kazi ya ugomboaji'), Ship, 'jobs'),
        form('clearingQuotation', word('Quotation', 'Nukuu'), ClipboardList),
        form('clearingPackage', word('Package', 'Mzigo'), Warehouse, 'warehouse'),
      ],
    },
    {
      heading: CUSTOMS,
      forms: [
        form('customsDeclaration', word('Declaration', 'Tamko'), FileText, 'documents'),
        form('cargoPermit', word('Permit', 'Kibali'), BadgeCheck, 'permits'),
      ],
    },
    {
      heading: ACCOUNTS,
      forms: [
        form('clearingCharge', word('Charge line', 'Tozo'), Coins, 'charges'),
        form('clientLedger', word('Ledger entry', 'Ingizo la leja'), Users, 'clients'),
      ],
    },
  ],
  settings: [
    { id: 'g0', label: word('Duty & VAT', 'Ushuru na VAT'), icon: Coins },
    { id: 'g1', label: word('Demurrage', 'Tozo za kuchelewa'), icon: Timer },
  ],
  searched: ['clearing_job', 'clearing_quotation', 'clearing_package', 'customs_declaration'],
  // The same module that gives the overview page its cards, so a change to it reaches both places.
  phoneHome: () => import('./clearing-figures.ts'),
};
