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
import type { FleetMode } from '../frame/fleet-mode.ts';

export const mode: FleetMode = {
  id: 'clearing',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    {
      id: 'jobs',
      label: word('Jobs', 'Kazi'),
      icon: Ship,
      group: word('Shipments', 'Mizigo'),
      createAction: 'new-clearing',
      view: () => import('./jobs/jobs.tsx'),
      firstReads: ['/tarvolt360/clearing-jobs'],
    },
    { id: 'warehouse', label: word('Warehouse', 'Ghala'), icon: Warehouse, view: () => import('./jobs/warehouse.tsx') },
    {
      id: 'demurrage',
      label: word('Demurrage', 'Tozo za kuchelewa'),
      icon: Timer,
      view: () => import('./demurrage/demurrage.tsx'),
    },
    {
      id: 'documents',
      label: word('Documents', 'Nyaraka'),
      icon: FileText,
      group: word('Customs', 'Forodha'),
      view: () => import('./documents/documents.tsx'),
      earlyReads: [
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
      view: () => import('./compliance/permits.tsx'),
    },
    {
      id: 'clients',
      label: word('Clients', 'Wateja'),
      icon: Users,
      group: word('Accounts', 'Hesabu'),
      view: () => import('./accounts/clients.tsx'),
    },
    { id: 'charges', label: word('Charges', 'Tozo'), icon: Coins, view: () => import('./accounts/charges.tsx') },
    { id: 'agents', label: word('Agents', 'Mawakala'), icon: UserCog, view: () => import('./accounts/agents.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./compliance/reports.tsx') },
  ],
  creates: [
    {
      heading: word('Shipments', 'Mizigo'),
      forms: [
        { kind: 'clearing', label: word('Clearing job', 'Kazi ya ugomboaji'), icon: Ship, section: 'jobs' },
        { kind: 'clearingQuotation', label: word('Quotation', 'Nukuu ya bei'), icon: ClipboardList },
        { kind: 'clearingPackage', label: word('Package', 'Mzigo'), icon: Warehouse, section: 'warehouse' },
      ],
    },
    {
      heading: word('Customs', 'Forodha'),
      forms: [
        { kind: 'customsDeclaration', label: word('Declaration', 'Tamko'), icon: FileText, section: 'documents' },
        { kind: 'cargoPermit', label: word('Permit', 'Kibali'), icon: BadgeCheck, section: 'permits' },
      ],
    },
    {
      heading: word('Accounts', 'Hesabu'),
      forms: [
        { kind: 'clearingCharge', label: word('Charge line', 'Tozo'), icon: Coins, section: 'charges' },
        { kind: 'clientLedger', label: word('Ledger entry', 'Ingizo la leja'), icon: Users, section: 'clients' },
      ],
    },
  ],
  settings: [
    { id: 'g0', label: word('Duty & VAT', 'Ushuru na VAT'), icon: Coins },
    { id: 'g1', label: word('Demurrage', 'Tozo za kuchelewa'), icon: Timer },
  ],
  searched: ['clearing_job', 'clearing_quotation', 'clearing_package', 'customs_declaration'],
  phoneHome: () => import('./clearing-figures.ts'),
};
