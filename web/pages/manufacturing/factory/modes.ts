/*
 * Declares the two plant modes, factory and restaurant, with their sections, the menu of new forms
 * and the check on who may record what. Both modes are built once, when the module loads, by the
 * same functions with a flag that says which one is meant. Labels are therefore passed as
 * functions, and screens and forms as imports to be run later, so that neither the language nor
 * the heavier code is settled at load. Sections and menu entries refer to forms by flow name, and
 * those names are the link to the form table in factory-forms.ts.
 */
import {
  Beef,
  Calculator,
  CalendarClock,
  ChartColumn,
  CircleCheckBig,
  ClipboardCheck,
  ClipboardList,
  CookingPot,
  CupSoda,
  Factory,
  LayoutDashboard,
  Layers,
  ListTree,
  Package,
  PackageMinus,
  PackagePlus,
  PackageSearch,
  Recycle,
  ShoppingBag,
  ShoppingCart,
  TriangleAlert,
  Truck,
  Utensils,
  Wallet,
  Wheat,
  Wrench,
} from 'lucide-preact';
import { rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import { lang } from '#core/language.ts';
import { can } from '#core/session/rights.ts';
import type { Section } from '#shell/page-declaration.ts';
import { WORDS, word } from '#ui/common-words.ts';
import type { FormEntry, PlantMode } from '../frame/plant-mode.ts';
import { actionsSection, amendmentsSection, maintenanceSection } from '../frame/shared-sections.ts';
import { modeWords } from './mode-words.ts';
import { reportSections } from './reports/report-sections.ts';

/**
 * A restaurant gets an empty list, which leaves nothing behind when it is spread among the
 * sections.
 */
const inFactory = (sections: Section[], isFactory: boolean) => (isFactory ? sections : []);

/**
 * The order of the array is the order of the sections. Only some of them name a group, so one that
 * is moved may end up beneath a different heading.
 */
function sectionsOf(isFactory: boolean): Section[] {
  // The flag is handed on because both modes are built side by side; the default of modeWords
  // would give each of them the words of the mode in use.
  const words = () => modeWords(isFactory);
  return [
    {
      id: 'overview',
      label: WORDS.overview,
      icon: LayoutDashboard,
      // The import sits inside a function, so the screen's code is fetched when the view is asked
      // for and not with this module. The other views below work the same way.
      view: () => import('./overview/overview.tsx'),
    },
    {
      id: 'orders',
      group: word('Production', 'Uzalishaji'),
      label: word('Orders', 'Oda'),
      icon: ClipboardList,
      createAction: 'production-order',
      // The path in firstReads is the one that orders in factory-data.ts reads, so a change to
      // either concerns both.
      view: () => import('./orders/order-list.tsx'),
      isMainList: true,
      firstReads: ['/manufacturing/orders?tenantId=:tenant'],
      readsAlone: true,
    },
    ...inFactory(
      [
        {
          id: 'planning',
          label: word('Planning', 'Mipango'),
          icon: CalendarClock,
          view: () => import('./orders/planning-list.tsx'),
        },
        {
          id: 'qc',
          label: word('Quality', 'Ubora'),
          icon: ClipboardCheck,
          view: () => import('./orders/quality-list.tsx'),
        },
        {
          id: 'dispatch',
          label: word('Dispatch', 'Usafirishaji'),
          icon: Truck,
          view: () => import('./orders/dispatch-list.tsx'),
        },
      ],
      isFactory,
    ),
    {
      id: 'food-menu',
      group: word('Catalogue', 'Katalogi'),
      // Wrapped in a function so that the wording is looked up when the label is needed. Calling
      // words() directly would fix the language at load.
      label: () => words().catalogue,
      icon: isFactory ? Package : Utensils,
      createAction: 'menu-item',
      // Drinks and resale items open this same module, and nothing here tells it which section is
      // meant, so a change to that screen touches all three.
      view: () => import('./products/catalogue-screen.tsx'),
    },
    {
      id: 'drinks',
      label: word('Drinks', 'Vinywaji'),
      icon: CupSoda,
      createAction: 'drink-item',
      view: () => import('./products/catalogue-screen.tsx'),
    },
    {
      id: 'resale',
      label: () => words().resale,
      icon: ShoppingBag,
      createAction: 'resale-item',
      view: () => import('./products/catalogue-screen.tsx'),
    },
    { id: 'bom', label: () => words().recipes, icon: ListTree, view: () => import('./products/recipe-list.tsx') },
    {
      id: 'materials',
      group: word('Stock and money', 'Stoki na fedha'),
      label: word('Materials', 'Malighafi'),
      icon: isFactory ? Wheat : Beef,
      createAction: 'stock-receive',
      view: () => import('./materials/material-list.tsx'),
    },
    {
      id: 'products',
      label: () => words().products,
      icon: ShoppingCart,
      createAction: 'sale-record',
      view: () => import('./products/product-list.tsx'),
    },
    {
      id: 'expenses',
      label: word('Expenses', 'Matumizi'),
      icon: Wallet,
      createAction: 'expense-record',
      view: () => import('./materials/expense-list.tsx'),
    },
    {
      id: 'costing',
      label: word('Costing', 'Gharama'),
      icon: Calculator,
      view: () => import('./products/costing-list.tsx'),
    },
    { ...maintenanceSection, group: word('Records', 'Kumbukumbu') },
    actionsSection,
    amendmentsSection,
    {
      id: 'reports',
      label: WORDS.reports,
      icon: ChartColumn,
      // The flag goes on to the report sections, so that the reports suit the same mode as the
      // sections around them.
      view: () => import('./reports/reports-screen.tsx'),
      children: reportSections(isFactory),
    },
  ];
}

/**
 * The flow is the name by which a form is found. For instance, "drink-item" stands here, as a
 * createAction above and as a key of FORMS, and has to be spelled alike in all three.
 */
const entry = (flow: string, icon: FormEntry['icon'], english: string, swahili: string): FormEntry => ({
  flow,
  icon,
  label: word(english, swahili),
});

/** A kitchen has these too, for what it makes ahead. */
const BATCH_FORMS = [
  entry('production-order', ClipboardList, 'Production order', 'Oda ya uzalishaji'),
  entry('material-issue', PackageMinus, 'Material issue', 'Utoaji wa malighafi'),
  entry('qc-check', ClipboardCheck, 'QC check', 'Ukaguzi wa ubora'),
  entry('batch-close', CircleCheckBig, 'Close batch', 'Funga kundi'),
];

/**
 * Kept out of BATCH_FORMS because only a factory is offered it, just as only a factory has the
 * dispatch section.
 */
const DISPATCH_FORM = entry('dispatch-confirm', Truck, 'Dispatch', 'Usafirishaji');

function newFormsOf(isFactory: boolean): PlantMode['newForms'] {
  return [
    {
      head: word('Sales and stock', 'Mauzo na stoki'),
      items: [
        entry('sale-record', ShoppingCart, 'Counter sale', 'Mauzo ya kaunta'),
        entry('stock-receive', PackagePlus, 'Receive Materials', 'Pokea Malighafi'),
        entry('expense-record', Wallet, 'Expense', 'Matumizi'),
        entry('procurement-need', PackageSearch, 'Shortage request', 'Ombi la upungufu'),
        entry('scrap-rework', Recycle, 'Scrap / rework', 'Uharibifu / kurudia'),
      ],
    },
    { head: word('Production', 'Uzalishaji'), items: isFactory ? [...BATCH_FORMS, DISPATCH_FORM] : BATCH_FORMS },
    {
      head: word('Catalogue', 'Katalogi'),
      items: [
        isFactory
          ? entry('menu-item', Package, 'Product', 'Bidhaa')
          : entry('menu-item', Utensils, 'Food item', 'Chakula'),
        entry('drink-item', CupSoda, 'Drink', 'Kinywaji'),
        entry('resale-item', ShoppingBag, 'Resale item', 'Bidhaa ya kuuza'),
        entry('menu-group', Layers, 'Combo', 'Mchanganyiko'),
      ],
    },
    {
      head: word('Maintenance', 'Matengenezo'),
      items: [
        entry('log-breakdown', TriangleAlert, 'Breakdown', 'Hitilafu'),
        entry('machine-fixed', Wrench, 'Machine fixed', 'Mashine imerekebishwa'),
      ],
    },
  ];
}

/**
 * Gives the text of a refusal, or something falsy when the flow may be recorded: undefined where
 * no right is tied to it, false where the user holds that right. Callers should test for truth and
 * not for one of the two values.
 */
function refusalOf(flow: string): string | false | undefined {
  const right = rightToRecord(flow);
  return right && !can(right) && lang('Your role does not allow this.', 'Jukumu lako haliruhusu hili.');
}

/**
 * Sections and new forms depend on the flag, while the form table, the refusals and the phone's
 * home are the same for both modes. The section named in phoneHome must be the id of one that
 * sectionsOf gives in either mode.
 */
const kindOf = (isFactory: boolean) => ({
  sections: sectionsOf(isFactory),
  newForms: newFormsOf(isFactory),
  // Imported on demand, which keeps the form table and what it pulls in out of the first load.
  forms: () => import('./factory-forms.ts'),
  refusalOf,
  phoneHome: { section: 'overview', load: () => import('./overview/key-figures.ts') },
});

export const modes: PlantMode[] = [
  { id: 'factory', label: word('Factory', 'Kiwanda'), icon: Factory, ...kindOf(true) },
  { id: 'restaurant', label: word('Restaurant', 'Mgahawa'), icon: CookingPot, ...kindOf(false) },
];
