import { toJpeg } from 'html-to-image';
import { jsPDF } from 'jspdf';
import { render, type ComponentChildren } from 'preact';
import type { PosSale } from '#contract/pos/pos-records.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import { headlineFigures } from '../report/headline-figures.ts';
import { memberName, scope, scopeSummary, type Dashboard } from '../report/pos-data.ts';
import { customerOf, receiptOf, saleStatusLook, timeOf } from '../sales/sale-labels.ts';
import { posPdfLogoData } from './logo-data.ts';
import './report-pdf.css';

const A4_MILLIMETRES = [210, 297] as const;
const ROWS_UNDER_FIGURES = 24;
const ROWS_PER_PAGE = 32;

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
  const headers = [
    lang('Receipt', 'Risiti'),
    lang('Time', 'Muda'),
    lang('Customer', 'Mteja'),
    lang('Seller', 'Muuzaji'),
    lang('Status', 'Hali'),
    lang('Total', 'Jumla'),
  ];
  const cellsOf = (sale: PosSale) => [
    receiptOf(sale),
    timeOf(sale),
    customerOf(sale),
    memberName(sale.sellerUserId),
    saleStatusLook(sale).label,
    formatMoney(sale.totalAmount),
  ];
  return (
    <table>
      <tr>
        {headers.map((header) => (
          <th>{header}</th>
        ))}
      </tr>
      {sales.map((sale) => (
        <tr>
          {cellsOf(sale).map((cell) => (
            <td>{cell}</td>
          ))}
        </tr>
      ))}
    </table>
  );
}

async function capture(page: ComponentChildren): Promise<string> {
  const stage = document.body.appendChild(document.createElement('div'));
  const paper = stage.appendChild(document.createElement('div'));
  stage.className = 'pos-paper-stage';
  paper.className = 'pos-paper';
  try {
    render(page, paper);
    await Promise.allSettled(Array.from(paper.querySelectorAll('img'), (picture) => picture.decode()));
    return await toJpeg(paper, { pixelRatio: 2, quality: 0.9, skipFonts: true });
  } finally {
    render(null, paper);
    stage.remove();
  }
}

/** Each sheet is laid out and captured by itself, so that no row is cut by a page's edge. */
export async function saveReportPdf(data: Dashboard): Promise<void> {
  const [{ from, to }, summary] = [scope.peek(), scopeSummary()];
  const logo = await posPdfLogoData(tenant.peek()?.logoUrl);
  const sheets = [data.sales.slice(0, ROWS_UNDER_FIGURES)];
  for (let start = ROWS_UNDER_FIGURES; start < data.sales.length; start += ROWS_PER_PAGE) {
    sheets.push(data.sales.slice(start, start + ROWS_PER_PAGE));
  }

  const pdf = new jsPDF({ unit: 'mm', format: 'a4' });
  for (const [index, sales] of sheets.entries()) {
    const picture = await capture(
      <>
        <header>
          <div>
            <h1>{companyName()}</h1>
            <small>{`${lang('POS Report', 'Ripoti ya POS')} · ${summary} · ${index + 1}/${sheets.length}`}</small>
          </div>
          {logo && <img src={logo} alt="" />}
        </header>
        {index === 0 && <Figures data={data} />}
        <SalesTable sales={sales} />
      </>,
    );
    if (index > 0) pdf.addPage();
    pdf.addImage(picture, 'JPEG', 0, 0, ...A4_MILLIMETRES);
  }
  await saveFile(pdf.output('blob'), `pos-report-${from}-${to}.pdf`);
}
