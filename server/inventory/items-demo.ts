/*
 * Fills a demo company with a building-supplies catalogue and some stock history. Goods are
 * created through the API, each followed by opening stock received directly at two branches;
 * services and a package come next, then wholesale prices, a transfer and a write-off. The order
 * matters, because the later steps look up the ids of goods made earlier and move stock that has
 * to be there already. Dates are counted from today, so the history stays recent whenever the demo
 * is filled.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { receiveStock } from '#server/stock/move-stock.ts';

/**
 * Columns are matched by position in addGoods. The last five are all numbers, so swapping two of
 * them would still compile.
 */
type Goods = [
  sku: string,
  name: string,
  unit: string,
  price: number,
  cost: number,
  reorder: number,
  dar: number,
  arusha: number,
];

/**
 * Each key becomes the category of its rows. Row order counts too, as the first nine goods get
 * wholesale prices: all of cement and steel, then the first two roofing rows.
 */
const GOODS: Record<string, Goods[]> = {
  'Cement & Blocks': [
    ['CEM-425', 'Portland Cement 42.5N, 50 kg', 'bag', 18_500, 15_200, 100, 3200, 900],
    ['CEM-325', 'Portland Cement 32.5R, 50 kg', 'bag', 16_500, 13_600, 100, 1800, 600],
    ['BLK-6', 'Concrete Block, 6 inch', 'pcs', 1500, 1050, 500, 9000, 2400],
    ['ADH-20', 'Tile Adhesive, 20 kg', 'bag', 14_000, 10_500, 20, 260, 14],
  ],
  Steel: [
    ['BAR-12', 'Steel Bar Y12, 12 m', 'pcs', 26_000, 21_500, 60, 1400, 420],
    ['BAR-16', 'Steel Bar Y16, 12 m', 'pcs', 46_000, 38_500, 40, 620, 180],
    ['WIRE-25', 'Binding Wire, 25 kg', 'roll', 85_000, 68_000, 10, 90, 25],
  ],
  Roofing: [
    ['SHT-28', 'Roofing Sheet, gauge 28, 3 m', 'pcs', 34_000, 27_500, 50, 1100, 350],
    ['RDG-28', 'Ridge Cap, gauge 28', 'pcs', 12_000, 9000, 20, 240, 80],
    ['NAIL-RF', 'Roofing Nails', 'kg', 6500, 4800, 25, 420.5, 120],
  ],
  'Paint & Finishes': [
    ['PNT-W20', 'Emulsion Paint, white, 20 L', 'bucket', 78_000, 59_000, 12, 210, 60],
    ['PNT-G4', 'Gloss Paint, 4 L', 'tin', 32_000, 24_000, 15, 160, 45],
    ['TIL-60', 'Floor Tiles 60 × 60 cm', 'box', 42_000, 32_500, 30, 540, 150],
    ['GYP-9', 'Gypsum Board, 9 mm', 'pcs', 19_000, 14_800, 30, 380, 0],
    ['SEAL-300', 'Silicone Sealant, 300 ml', 'pcs', 9000, 6200, 10, 48, 0],
    ['PUT-1', 'Wood Filler, 1 kg', 'tin', 7500, 5000, 0, 18, 0],
  ],
  Plumbing: [
    ['PVC-4', 'PVC Pipe, 4 inch, 6 m', 'pcs', 38_000, 29_000, 20, 260, 70],
    ['TNK-2000', 'Water Tank, 2,000 L', 'pcs', 420_000, 345_000, 4, 36, 3],
    ['TAP-12', 'Brass Tap, ½ inch', 'pcs', 11_000, 7400, 20, 5, 0],
  ],
  Electrical: [
    ['CBL-25', 'Electric Cable 2.5 mm², 100 m', 'roll', 165_000, 132_000, 8, 85, 22],
    ['LED-12', 'LED Bulb, 12 W', 'pcs', 5000, 3100, 40, 600, 180],
  ],
  Tools: [
    ['WHL-65', 'Wheelbarrow, 65 L', 'pcs', 95_000, 72_000, 5, 44, 12],
    ['JEM-3', 'Jembe with Handle', 'pcs', 13_000, 9200, 15, 130, 60],
    ['PAD-50', 'Padlock, 50 mm', 'pcs', 12_500, 8300, 10, 0, 0],
  ],
};

/**
 * Days from today, so -12 is a batch that has already expired. Goods not listed here do not track
 * expiry.
 */
const DAYS_TO_EXPIRY: Record<string, number> = { 'SEAL-300': 18, 'PUT-1': -12, 'PNT-W20': 420 };

const SERVICES: NewItem[] = [
  { sku: 'SRV-DEL', name: 'Delivery within the City', unitOfMeasure: 'trip', sellingPrice: 60_000 },
  { sku: 'SRV-CUT', name: 'Steel Cutting and Bending', unitOfMeasure: 'hr', sellingPrice: 15_000 },
];

/**
 * The item is spread last, so a tax code or rate of its own would replace these defaults.
 */
const addItem = ({ api }: DemoCompany, item: NewItem) =>
  api.post<Item>('/api/inventory/items', { taxCode: 'vat-18', taxRate: 0.18, ...item });

async function addGoods(company: DemoCompany, category: string, goods: Goods): Promise<Item> {
  const [sku, name, unitOfMeasure, sellingPrice, standardCost, reorderLevel, dar, arusha] = goods;
  const daysLeft = DAYS_TO_EXPIRY[sku];
  // Compared with undefined, not tested for truth, so that 0 would mean expiring today.
  const expiry = daysLeft === undefined ? {} : { tracksExpiry: true, expiryDate: addDays(today(), daysLeft) };
  const item = await addItem(company, {
    sku,
    name,
    category,
    unitOfMeasure,
    sellingPrice,
    standardCost,
    reorderLevel,
    ...expiry,
  });

  for (const [branchId, quantity] of [
    [company.branchId, dar],
    [company.arushaBranchId, arusha],
  ] as const) {
    // A zero makes no movement: GYP-9 gets stock in one branch only, and PAD-50 in neither.
    if (quantity === 0) continue;
    // Dated 400 days back, well before the transfer and write-off below, and posted against
    // opening balances, not as a purchase.
    receiveStock(company.context, {
      itemId: item.itemId,
      movementType: 'adjustment_in',
      branchId,
      quantity,
      unitCost: standardCost,
      narration: 'Opening stock',
      occurredAt: addDays(today(), -400),
      counterAccount: ACCOUNT.openingBalances,
    });
  }
  return item;
}

export const itemsDemo = defineDemo({
  name: 'items',
  async fill(company) {
    const goods: Item[] = [];
    for (const [category, rows] of Object.entries(GOODS)) {
      // Awaiting each row in turn keeps the goods in table order, which the wholesale prices rely
      // on.
      for (const row of rows) goods.push(await addGoods(company, category, row));
    }
    for (const service of SERVICES)
      await addItem(company, { ...service, itemType: 'service', category: 'Site Services' });

    // Finds goods only, as services are not added to that array. A code that matches no row gives
    // an empty id here, not an error, so keep these codes in step with the table.
    const idOf = (code: string) => goods.find(({ sku }) => sku === code)?.itemId ?? '';
    // Bought singly the contents cost 680,000 + 48,000 + 39,000 = 767,000, so the pack saves
    // 27,000.
    await addItem(company, {
      sku: 'PKG-ROOF',
      name: 'Roofing Starter Pack',
      description: 'Covers a two-room house',
      itemType: 'package',
      unitOfMeasure: 'package',
      sellingPrice: 740_000,
      packageComponents: [
        { itemId: idOf('SHT-28'), quantity: 20 },
        { itemId: idOf('RDG-28'), quantity: 4 },
        { itemId: idOf('NAIL-RF'), quantity: 6 },
      ],
    });

    const { api } = company;
    // Takes 94% of the selling price, rounded to the nearest hundred: 18,500 × 0.0094 is 173.9,
    // which rounds to 174 and gives 17,400.
    const prices = goods
      .slice(0, 9)
      .map(({ itemId, sellingPrice }) => ({ itemId, wholesalePrice: Math.round(sellingPrice * 0.0094) * 100 }));
    await api.put('/api/inventory/wholesale/prices', { prices });
    // Moves 800 of the cement received above, nine days ago, into the first location found of the
    // warehouse kind.
    await api.post('/api/inventory/stock-transfers', {
      itemId: idOf('CEM-425'),
      warehouseId: company.warehouseId,
      toWarehouseId: warehouses.findBy(company.context, { kind: 'warehouse' })?.warehouseId,
      quantity: 800,
      narration: 'Overflow to the yard',
      occurredAt: addDays(today(), -9),
    });
    // Takes three boxes of tiles out four days ago, so the history also holds a loss.
    await api.post('/api/inventory/stock-movements', {
      itemId: idOf('TIL-60'),
      movementType: 'adjustment_out',
      quantity: 3,
      narration: 'Broken while offloading',
      occurredAt: addDays(today(), -4),
    });
  },
});
