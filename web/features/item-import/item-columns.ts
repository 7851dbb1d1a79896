import { otherCurrencyIn } from '#core/files/other-currency.ts';
import { withoutTax } from '#widgets/data-import/guess-mapping.ts';
import type { NeededHeadings } from '#widgets/data-import/parse-file.ts';

interface ImportColumn {
  /** The template's header. It stays in English, as the file's format. */
  label: string;
  hint: string;
  /** Accepted headers, in lower case and without signs, separated by blanks. */
  headers: string;
}

export const IMPORT_COLUMNS = {
  name: {
    label: 'Name',
    hint: 'Product name (required)',
    headers:
      'name itemname nameofitem nameofproduct descriptionofgoods descriptionofitem descriptionofitems item productname product description desc title itemdescription productdescription particulars jina jinalabidhaa bidhaa maelezoyabidhaa ' +
      'sparepart sparepartname partname drug drugname medicine medicinename dawa jinaladawa vipuri kipuri',
  },
  sku: {
    label: 'SKU',
    hint: 'Optional — auto-generated if blank',
    headers: 'sku code itemcode productcode itemid productid nambariyabidhaa',
  },
  category: {
    label: 'Category',
    hint: 'Free text, e.g. Beverages',
    headers: 'category categories cat group class kundi kategoria',
  },
  itemType: {
    label: 'ItemType',
    hint: 'goods or service — not a category',
    headers: 'itemtype type producttype kind aina',
  },
  unitOfMeasure: {
    label: 'Unit',
    hint: 'pcs, kg, ltr, box, …',
    headers: 'unitofmeasure unit uom units measure measurement kipimo kipimochaunit',
  },
  sellingPrice: {
    label: 'SellingPrice',
    hint: 'Number, no currency symbol',
    headers:
      'sellingprice price pricetzs pricetsh saleprice salesprice retailprice sellprice unitprice listprice rate msrp beiyakuuza beiyakuuzia bei beiyamauzo beiyakimoja beikwakimoja beiyauniti ' +
      'beiyarejareja beiyareja sellingpriceexclvat priceexclvat pricebeforevat selling kuuza',
  },
  standardCost: {
    label: 'CostPrice',
    hint: 'Number',
    headers:
      'standardcost cost unitcost costprice purchaseprice buyprice buyingprice wholesaleprice beiyakununua beiyakununulia beiyamanunuzi beiyaununuzi gharama beiyaghaha buying kununua',
  },
  quantity: {
    label: 'OpeningStock',
    hint: 'Number — opening qty',
    headers:
      'quantity qty stock stockqty stockquantity qtyinstock openingstock opening onhand stockonhand currentstock initialstock startingstock idadi idadiiliyopo kiasi kiasikilichopo kilichopo akiba hazina stoki stokiyakuanzia closing closingstock stokiyamwisho',
  },
  reorderLevel: {
    label: 'ReorderLevel',
    hint: 'Number',
    headers: 'reorderlevel reorder reorderpoint minstock min minimum minimumstock safetystock kiwangochinikabisa',
  },
  barcode: { label: 'Barcode', hint: 'Optional', headers: 'barcode ean upc gtin barcodi bacode' },
  brand: { label: 'Brand', hint: 'Optional', headers: 'brand make manufacturer vendor chapa mtengenezaji' },
  trackingMode: {
    label: 'TrackingMode',
    hint: 'stocked or service',
    headers: 'trackingmode tracking track type2 aina2 aina3 aina4',
  },
  warehouseId: {
    label: 'Location',
    hint: 'Shop or warehouse the opening stock goes into — copy it exactly from the Locations sheet. Its branch comes with it. Blank = the "Import stock into" choice in the import window.',
    headers: 'warehouseid warehouse location shop store stocklocation branchlocation ghala duka eneo',
  },
  // The list is long because a header that it misses drops a whole column of dates without a word.
  expiryDate: {
    label: 'ExpiryDate',
    hint: 'Blank = this item does not expire. Otherwise the date the stock goes bad: YYYY-MM-DD (2027-06-30) or DD/MM/YYYY (30/06/2027). After that date the item cannot be quoted, sold at the till or bought online until the stock is disposed of or returned.',
    headers:
      'expirydate expiry expires expireson expiresat expiration expirationdate expdate exp bestbefore bestbeforedate useby usebydate shelflife tarehe tareheyakuisha tareheyamwisho mudawakuisha mwishowamatumizi tareheyamwishowamatumizi inaisha kuisha mwisho',
  },
} satisfies Record<string, ImportColumn>;

export type ImportKey = keyof typeof IMPORT_COLUMNS;
export const IMPORT_KEYS = Object.keys(IMPORT_COLUMNS).filter((key): key is ImportKey => key in IMPORT_COLUMNS);

/** "Selling Price (TSh)" and "Selling Price incl. VAT" are a "Selling Price", and so is one in dollars, whose amounts are refused. */
function accepts({ headers }: ImportColumn, heading: string): boolean {
  const form = heading
    .replace(otherCurrencyIn(heading) ?? '', '')
    .toLowerCase()
    .replaceAll(/[^a-z0-9]/g, '');
  const forms = [form, withoutTax(form)].flatMap((each) => [each, each.replace(/(tzs|tshs?)$/, '')]);
  return headers.split(' ').some((header) => forms.includes(header));
}

export const isHeadingOf = (key: ImportKey, heading: string) => accepts(IMPORT_COLUMNS[key], heading);

/** Which headings a file of items must have one of. */
export const ITEM_HEADINGS: NeededHeadings = {
  isNeeded: (heading) => isHeadingOf('name', heading),
  understood: ['Name', 'Item', 'Product', 'Description', 'Item Description', 'Jina', 'Bidhaa'],
};
