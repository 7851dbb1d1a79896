import { lang } from '#core/language.ts';

/** The Role picker: whose everyday forms the overview keeps at hand. It grants and withholds nothing. */
export const responsibilities = () => [
  {
    value: 'plant_manager',
    label: lang('Plant manager', 'Meneja wa kiwanda'),
    sub: lang('Orders, materials and sales', 'Oda, malighafi na mauzo'),
    flows: ['sale-record', 'production-order', 'stock-receive', 'expense-record', 'menu-item'],
  },
  {
    value: 'production',
    label: lang('Production', 'Uzalishaji'),
    sub: lang('Batches, from the order to the close', 'Makundi, kuanzia oda hadi kufunga'),
    flows: ['production-order', 'material-issue', 'qc-check', 'batch-close', 'scrap-rework'],
  },
  {
    value: 'stores',
    label: lang('Stores', 'Stoo'),
    sub: lang('What comes in and goes out', 'Kinachoingia na kutoka'),
    flows: ['stock-receive', 'material-issue', 'procurement-need', 'dispatch-confirm'],
  },
  {
    value: 'maintenance',
    label: lang('Maintenance', 'Matengenezo'),
    sub: lang('Breakdowns and repairs', 'Hitilafu na matengenezo'),
    flows: ['log-breakdown', 'machine-fixed', 'expense-record'],
  },
];
