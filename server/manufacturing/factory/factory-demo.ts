/*
 * Fills a demo company with some nine days of a bakery and canteen: receipts, a catalogue,
 * production orders, counter sales and running costs. It first puts the stocked goods into
 * Inventory, then hands two helpers to the steps: record writes an action some days back and
 * returns it, and rowsOf turns short tuples into rows with the item's id. The steps run in a fixed
 * order, because later records build on the ids, order numbers and recipes that earlier ones left.
 * Quantities follow from fixed tables and the day, not from chance.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { itemsDemo } from '#server/inventory/items-demo.ts';
import { defineDemo, type DemoCompany, workingDays } from '#server/platform/demo.ts';
import { itemNamed } from '../action-books.ts';
import { recordAction } from '../record-action.ts';

type Row = [name: string, qty: number, unit: string];
type RecordOn = (daysAgo: number, type: string, details: Details) => ReturnType<typeof recordAction>;

/**
 * The demo itself creates just these in Inventory. Each needs a row in RECEIPTS, because its unit
 * of measure is read from there.
 */
const STOCKED = ['Wheat flour', 'Sugar', 'Cooking oil'];

/**
 * The cost is for the whole row: 400,000 for 200 kg of flour makes 2,000 a kg.
 */
const RECEIPTS: [daysAgo: number, supplier: string, cost: number, row: Row][] = [
  [9, 'Kariakoo Millers', 400_000, ['Wheat flour', 200, 'kg']],
  [9, 'Kilombero Traders', 70_000, ['Sugar', 25, 'kg']],
  [9, 'Singida Oils', 104_000, ['Cooking oil', 20, 'litre']],
  [7, 'Mama Zawadi Cereals', 65_000, ['Rice', 25, 'kg']],
  [6, 'Vingunguti Butchery', 100_000, ['Beef', 10, 'kg']],
  [3, 'Mabibo Market', 36_000, ['Potatoes', 30, 'kg']],
];

/**
 * Recipes are for one piece. The three issues in bake take 200 × 0.5 + 400 × 0.05 + 100 × 0.5 =
 * 170 kg of flour, within the 200 kg received.
 */
const BREAD: Row[] = [
  ['Wheat flour', 0.5, 'kg'],
  ['Sugar', 0.03, 'kg'],
];
const MANDAZI: Row[] = [
  ['Wheat flour', 0.05, 'kg'],
  ['Sugar', 0.01, 'kg'],
  ['Cooking oil', 0.01, 'litre'],
];

const CATALOGUE: [type: string, name: string, price: number, category: string, recipe?: Row[]][] = [
  ['menu-item', 'White bread', 2500, 'Bakery', BREAD],
  ['menu-item', 'Mandazi', 500, 'Bakery', MANDAZI],
  [
    'menu-item',
    'Chapati',
    700,
    'Bakery',
    [
      ['Wheat flour', 0.1, 'kg'],
      ['Cooking oil', 0.01, 'litre'],
    ],
  ],
  [
    'menu-item',
    'Beef pilau',
    6000,
    'Meals',
    [
      ['Rice', 0.25, 'kg'],
      ['Beef', 0.15, 'kg'],
      ['Cooking oil', 0.03, 'litre'],
    ],
  ],
  [
    'menu-item',
    'Chipsi mayai',
    3500,
    'Meals',
    [
      ['Potatoes', 0.5, 'kg'],
      ['Cooking oil', 0.08, 'litre'],
    ],
  ],
  ['drink-item', 'Chai ya tangawizi', 1000, 'Hot', [['Sugar', 0.02, 'kg']]],
  ['drink-item', 'Passion juice', 2000, 'Cold'],
  ['drink-item', 'Soda 350 ml', 1000, 'Cold'],
  ['resale-item', 'Roasted groundnuts', 1000, 'Snacks'],
];

const CUSTOMERS = ['', 'Mlimani School', '', 'Mama Neema Shop'];
const SOLD_EACH_DAY: [name: string, qty: number][] = [
  ['White bread', 22],
  ['Mandazi', 48],
  ['Beef pilau', 6],
  ['Chai ya tangawizi', 15],
];

function stockKitchen(record: RecordOn, rowsOf: (rows: Row[]) => object[]): void {
  for (const [daysAgo, Supplier, cost, row] of RECEIPTS) {
    record(daysAgo, 'stock-receive', {
      Supplier,
      'Total cost': String(cost),
      'Payment method': 'Cash',
      items: rowsOf([row]),
    });
  }
  // The receipts go first although some are of a later day: rowsOf looks ids up when it is called,
  // so a recipe row gets one only for goods that Inventory knows by then.
  for (const [type, name, price, category, recipe = []] of CATALOGUE) {
    record(9, type, { name, 'Jina la chakula': name, 'Bei (TZS)': String(price), category, items: rowsOf(recipe) });
  }
  const comboItems = [
    { name: 'Chapati', qty: 2 },
    { name: 'Chai ya tangawizi', qty: 1 },
  ];
  // The set sells at 2,200, against 2 × 700 + 1,000 = 2,400 for its parts. comboNamed tells a
  // combo by its filled comboItems, not by isCombo.
  record(9, 'menu-group', {
    name: 'Breakfast set',
    'Bei (TZS)': '2200',
    description: 'Two chapati and ginger tea',
    isCombo: true,
    comboItems,
  });
}

function bake(record: RecordOn, rowsOf: (rows: Row[]) => object[]): void {
  function order(daysAgo: number, Product: string, quantity: number, dueIn: number, recipe?: Row[]) {
    const plan = { Product, 'Planned qty': String(quantity), Unit: 'pcs', 'Due date': addDays(today(), dueIn) };
    const { details } = record(daysAgo, 'production-order', { ...plan, Line: 'Oven 1', Shift: 'Morning' });
    // The number is drawn while the order is being recorded, so it has to be read from the
    // returned record.
    const named = { [ORDER_KEY]: detailText(details, ORDER_KEY) };
    const needed = recipe?.map(([name, qty, unit]): Row => [name, qty * quantity, unit]);
    if (needed) record(daysAgo, 'material-issue', { ...named, items: rowsOf(needed) });
    return named;
  }

  for (const [product, quantity, recipe] of [
    ['White bread', 200, BREAD],
    ['Mandazi', 400, MANDAZI],
  ] as const) {
    const batch = order(8, product, quantity, -7, recipe);
    // The check has to come before the closing, because it looks its order up through openOrderOf,
    // which refuses a closed one.
    record(7, 'qc-check', { ...batch, Result: 'pass', Inspector: 'Rehema Said' });
    record(7, 'batch-close', { ...batch, 'Actual qty': String(quantity - 4) });
    const load = { Product: product, Quantity: '60', Customer: 'Mlimani School', Destination: 'Ubungo' };
    record(5, 'dispatch-confirm', { ...load, 'Vehicle reg': 'T 482 DKP', Driver: 'Juma Kondo', ...batch });
  }
  order(1, 'White bread', 100, 0, BREAD);
  // The inner call runs first, so the order of two days ago exists by the time its update puts it
  // on hold.
  record(1, 'order-update', { ...order(2, 'Chapati', 150, 1), 'New status': 'hold' });
  order(1, 'Mandazi', 300, 3);
}

function sell(record: RecordOn): void {
  for (let daysAgo = 6; daysAgo >= 0; daysAgo -= 1) {
    for (const [place, [Product, usual]] of SOLD_EACH_DAY.entries()) {
      // The remainder varies sales by 0 to 4: bread six days ago is 22 + (18 + 0) % 5 = 25. The
      // price is found by exact name, and a name the catalogue lacks would leave the sale without
      // the positive price its check requires.
      record(daysAgo, 'sale-record', {
        Product,
        Quantity: usual + ((daysAgo * 3 + place) % 5),
        'Unit price': CATALOGUE.find(([, name]) => name === Product)?.[2],
        'Payment method': place % 2 ? 'Mobile money' : 'Cash',
        Customer: CUSTOMERS[(daysAgo + place) % CUSTOMERS.length],
      });
    }
  }
}

async function runPlant({ api }: DemoCompany, record: RecordOn): Promise<void> {
  const paidInCash = { 'Payment method': 'Cash' };
  record(6, 'expense-record', { 'Expense type': 'Gas and charcoal', Amount: '58000', ...paidInCash });
  record(4, 'expense-record', { 'Expense type': 'Casual labour', Amount: '30000', ...paidInCash });
  // Kept for its actionId, by which the amendment at the end raises the amount from 45,000 to
  // 54,000.
  const power = record(2, 'expense-record', { 'Expense type': 'Electricity', Amount: '45000', ...paidInCash });
  const mixer = { Equipment: 'Dough mixer', Issue: 'Drive belt snapped' };
  record(5, 'log-breakdown', { ...mixer, Severity: 'stopped' });
  record(4, 'machine-fixed', {
    ...mixer,
    'Work done': 'Fitted a new belt',
    Technician: 'Hamisi Ally',
    'Downtime hours': '6',
  });
  record(1, 'log-breakdown', { Equipment: 'Oven 2', Issue: 'Thermostat runs hot', Severity: 'slowed' });
  record(1, 'procurement-need', { Material: 'Yeast', Quantity: '5', Unit: 'kg' });

  await api.post('/api/manufacturing/amendments', {
    targetKind: 'action',
    targetId: power.actionId,
    changeKind: 'edit',
    patch: { Amount: 54_000 },
    reason: 'Two digits were swapped',
  });
}

export const factoryDemo = defineDemo({
  name: 'manufacturing-factory',
  needs: [itemsDemo],
  async fill(company) {
    const { api, context } = company;
    for (const name of STOCKED) {
      const unitOfMeasure = RECEIPTS.find(([, , , row]) => row[0] === name)?.[3][2];
      await api.post('/api/inventory/items', { name, itemType: 'goods', category: 'Canteen', unitOfMeasure });
    }
    const onDay = workingDays();
    const record: RecordOn = (daysAgo, type, details) => onDay(daysAgo, () => recordAction(context, type, details));
    const rowsOf = (rows: Row[]) =>
      rows.map(([name, qty, unit]) => ({ name, qty, unit, inventoryItemId: itemNamed(context, name)?.itemId }));

    stockKitchen(record, rowsOf);
    // Orders go before sales: recipesOf skips what an order names, so bread and mandazi are sold
    // as goods of their own, while pilau and tea take the ingredients that the catalogue lists.
    bake(record, rowsOf);
    sell(record);
    await runPlant(company, record);
  },
});
