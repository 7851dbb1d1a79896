/*
 * Saves the dashboard as a PDF: the headline figures, then a table of the sales, under a header
 * with the company, the scope and the page number. The figures and sales come from the data handed
 * in, while the dates and the summary are read from the current scope. The logo has to be ready
 * before savePdf is called, because the header places it as an image.
 */
import type { PosSale } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { savePdf } from '#documents/pdf/capture-pdf.ts';
import { WORDS } from '#ui/common-words.ts';
import { headlineFigures } from '../report/headline-figures.ts';
import { memberName, scopeDays, scopeSummary, type Dashboard } from '../report/pos-data.ts';
import { customerOf, receiptOf, saleStatusLook, timeOf } from '../sales/sale-labels.ts';
import { posPdfLogoData } from './logo-data.ts';
import styles from './report-pdf.css?inline';

function Figures({ data }: { data: Dashboard }) {
  return (
    <dl>
      {headlineFigures(data).map(({ label, value, caption }) => (
        <div>
          <dt>{label}</dt>
          <dd>{value}</dd>
          <small>{caption}</small>
        </div>
      ))}
    </dl>
  );
}

function SalesTable({ sales }: { sales: PosSale[] }) {
  // The cells below follow this order, so a column added here needs its cell at the same place.
  // Sales of every status are listed, so the totals in the rows can add up to more than the
  // revenue figure, which counts completed sales.
  const headers = [
    WORDS.receipt(),
    lang('Time', 'Muda'),
    WORDS.customer(),
    lang('Seller', 'Muuzaji'),
    WORDS.status(),
    WORDS.total(),
  ];
  const cellsOf = (sale: PosSale) => [
    receiptOf(sale),
    timeOf(sale),
    customerOf(sale),
    memberName(sale.sellerUserId),
    saleStatusLook(sale).label,
    formatMoney(sale.totalAmount),
  ];
  return <PlainTable headers={headers} rows={sales.map(cellsOf)} />;
}

export async function saveReportPdf(data: Dashboard): Promise<void> {
  // Read before the first await, so that a change of scope while the logo loads cannot alter the
  // file name or the summary.
  const [{ start, end }, summary] = [scopeDays(), scopeSummary()];
  const logo = await posPdfLogoData(tenant.peek()?.logoUrl);
  await savePdf(`pos-report-${start}-${end}.pdf`, {
    styles,
    header: (page, pageCount) => (
      <header>
        <div>
          <h1>{companyName()}</h1>
          <small>{`${lang('POS Report', 'Ripoti ya POS')} · ${summary} · ${page}/${pageCount}`}</small>
        </div>
        {logo && <img src={logo} alt="" />}
      </header>
    ),
    content: (
      <>
        <Figures data={data} />
        <SalesTable sales={data.sales} />
      </>
    ),
  });
}
