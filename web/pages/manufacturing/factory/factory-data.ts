import { joined } from '#core/requests/joined.ts';
import { companyData } from '#core/session/company-data.ts';
import { actionList } from '#features/manufacturing-records/action-data.ts';
import { catalogueItems } from '#features/menu-catalogue/catalogue-data.ts';
import { mergedByName } from '#features/menu-catalogue/catalogue-item.ts';
import { parseSales } from './products/sale-lines.ts';

export const orders = companyData.list('GET /manufacturing/orders', 'orders?');

/** One may stand for others of its day and price. */
const saleRecords = actionList({ type: 'sale-record', summed: 'day' });

export const sales = joined([saleRecords], () => parseSales(saleRecords.data ?? []));

/** All that can be sold, once for each name. */
export const products = joined([catalogueItems], () => mergedByName(catalogueItems.data ?? []));
