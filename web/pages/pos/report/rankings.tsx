/*
 * Shows two rankings side by side, one of sellers and one of devices, both drawn from the same
 * sales. rankSales leaves out sales that are not completed, groups the rest by the name it is
 * given and puts the highest revenue first. Ranking then lays the rows out in a card.
 */
import type { PosSale } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { memberName } from './pos-data.ts';
import { rankSales, type Ranked } from './takings.ts';

function Ranking({ id, title, header, rows }: { id: string; title: string; header: string; rows: Ranked[] }) {
  return (
    <Card id={id} title={title} flush>
      <Table<Ranked>
        rows={rows}
        empty={lang('No sales in this period.', 'Hakuna mauzo katika kipindi hiki.')}
        columns={[
          textColumn(header, (row) => row.name, { strong: true }),
          numberColumn(lang('Sales', 'Mauzo'), (row) => row.count),
          amountColumn(lang('Revenue', 'Mapato'), (row) => row.total),
        ]}
      />
    </Card>
  );
}

export function Rankings({ sales }: { sales: readonly PosSale[] }) {
  // The name is also the grouping key, and || catches an empty one as well as a missing one. Two
  // sales of 5,000 and 7,000 without a device name thus share one row, with a count of 2 and a
  // revenue of 12,000.
  const deviceOf = (sale: PosSale) => sale.deviceName || lang('Unknown device', 'Kifaa kisichojulikana');
  return (
    <Grid>
      <Ranking
        id="sellerRanking"
        title={lang('Top sellers', 'Wauzaji bora')}
        header={lang('Seller', 'Muuzaji')}
        rows={rankSales(sales, (sale) => memberName(sale.sellerUserId))}
      />
      <Ranking
        id="deviceRanking"
        title={lang('Sales by device', 'Mauzo kwa kifaa')}
        header={lang('Device', 'Kifaa')}
        rows={rankSales(sales, deviceOf)}
      />
    </Grid>
  );
}
