/*
 * Gives each module its icon and accent colour, as a pair ready to be spread into an icon tile.
 * The table is keyed by lower-case names with underscores; `moduleLook` brings a key into that
 * form before looking it up, and answers with a neutral grey grid where the table has no entry.
 */
import {
  Banknote,
  BedDouble,
  BookOpenText,
  Boxes,
  Calculator,
  ChartNoAxesCombined,
  CircleCheckBig,
  Contact,
  CreditCard,
  Factory,
  FileText,
  FolderKanban,
  Globe,
  House,
  LayoutGrid,
  type LucideIcon,
  Megaphone,
  MessageSquareText,
  PartyPopper,
  ReceiptText,
  Scale,
  Server,
  Settings,
  Share2,
  ShoppingBag,
  ShoppingCart,
  Sparkles,
  Sprout,
  Truck,
  Users,
} from 'lucide-preact';
import type { AppKey } from './app-catalogue.ts';

/**
 * The field names match the props of `IconTile`, which the sidebar fills by spreading this object.
 * `accent` must be a CSS colour, since the tile passes it on as a custom property.
 */
export interface ModuleLook {
  icon: LucideIcon;
  accent: string;
}

/**
 * One object serves both assistant keys, so a change here alters both.
 */
const assistantLook = { icon: Sparkles, accent: '#0369a1' };
const unknownLook = { icon: LayoutGrid, accent: '#64748b' };

/**
 * The wide `string` index lets `moduleLook` look up a key not known in advance, while `satisfies`
 * at the end checks the table itself: a new `AppKey` without a look here fails the type check.
 */
const looks: Record<string, ModuleLook> = {
  dashboard: { icon: House, accent: '#2563eb' },
  accounting: { icon: BookOpenText, accent: '#0f766e' },
  ads_manager: { icon: Megaphone, accent: '#d4273b' },
  adsmanager: { icon: Megaphone, accent: '#d4273b' },
  teamwork: { icon: CircleCheckBig, accent: '#7c3aed' },
  projects: { icon: FolderKanban, accent: '#9333ea' },
  tra_vfd: { icon: ReceiptText, accent: '#1d4ed8' },
  social_media: { icon: Share2, accent: '#e11d48' },
  crm: { icon: Contact, accent: '#059669' },
  messaging: { icon: MessageSquareText, accent: '#059669' },
  filing_pro: { icon: FileText, accent: '#ca8a04' },
  ecommerce: { icon: ShoppingBag, accent: '#c026d3' },
  payments: { icon: CreditCard, accent: '#16a34a' },
  inventory: { icon: Boxes, accent: '#b45309' },
  pos: { icon: Calculator, accent: '#0891b2' },
  pos_app: { icon: Calculator, accent: '#0891b2' },
  hr_payroll: { icon: Users, accent: '#db2777' },
  procurement: { icon: ShoppingCart, accent: '#ea580c' },
  microfinance: { icon: Banknote, accent: '#4f46e5' },
  manufacturing: { icon: Factory, accent: '#6d28d9' },
  contract_farming: { icon: Sprout, accent: '#65a30d' },
  hotel: { icon: BedDouble, accent: '#b91c1c' },
  tarvolt360: { icon: Truck, accent: '#0d9488' },
  attorneys: { icon: Scale, accent: '#78350f' },
  whmcs_connector: { icon: Server, accent: '#475569' },
  web_hosting: { icon: Globe, accent: '#2563eb' },
  solvane: { icon: PartyPopper, accent: '#be185d' },
  settings: { icon: Settings, accent: '#64748b' },
  ai: assistantLook,
  ai_cpa: assistantLook,
  reporting: { icon: ChartNoAxesCombined, accent: '#0369a1' },
} satisfies Record<AppKey | 'adsmanager' | 'settings', ModuleLook>;

/** A module's icon and colour, the same for every spelling of its key (`HR-Payroll`, `hr_payroll`). */
export function moduleLook(moduleKey: string): ModuleLook {
  // ` HR-Payroll ` is trimmed, becomes `hr-payroll` and then `hr_payroll`. Inner spaces stay, so
  // `hr payroll` finds nothing and gets the grey grid, as an empty key does. `adsmanager` needs
  // its own entry, because it has no hyphen to turn into an underscore.
  return looks[moduleKey.trim().toLowerCase().replaceAll('-', '_')] ?? unknownLook;
}
