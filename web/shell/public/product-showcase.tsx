/*
 * Draws a heading, a short pitch and a sample card with a sales chart and three events. Nothing is
 * fetched: the amounts and bar heights are constants, and only the words pass through `lang`. The
 * card is hidden from assistive technology, so a screen reader gets the heading and the pitch but
 * not the made-up figures.
 */
import { Package, ReceiptText, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import './product-showcase.css';

/**
 * Bar heights in units of the drawing, which is 84 high, so a larger figure would be cut off at
 * the top.
 */
const MONTHLY_SALES = [26, 34, 30, 42, 38, 51, 47, 58, 54, 67, 72, 84];

function SalesBars() {
  // Bars are 24 wide and start every 30, so the twelfth runs from 330 to 354, the full width. The
  // first, 26 high, starts at y 58 and so stands on the bottom edge.
  return (
    <svg viewBox="0 0 354 84">
      {MONTHLY_SALES.map((height, month) => (
        <rect x={month * 30} y={84 - height} width={24} height={height} rx={4} />
      ))}
    </svg>
  );
}

/** A glimpse of the product beside the form, on wide screens. Its figures are an illustration. */
export function ProductShowcase() {
  const events = [
    { icon: ReceiptText, tone: 'success', text: lang('Invoice paid', 'Ankara imelipwa'), figure: 'TSh 2,360,000' },
    { icon: Package, tone: 'info', text: lang('Stock received', 'Bidhaa zimepokelewa'), figure: '+240' },
    {
      icon: Users,
      tone: 'highlight',
      text: lang('Payroll approved', 'Mishahara imeidhinishwa'),
      figure: 'TSh 9,870,000',
    },
  ] as const;

  return (
    <aside class="showcase">
      <div class="showcase-content">
        <h2>{lang('Your whole business, in one place.', 'Biashara yako yote, mahali pamoja.')}</h2>
        <p>
          {lang(
            'Accounting, stock, payroll and TRA receipts, in English and Swahili, at your desk or on your phone.',
            'Uhasibu, bidhaa, mishahara na risiti za TRA, kwa Kiswahili na Kiingereza, ofisini au kwenye simu yako.',
          )}
        </p>
        <div class="showcase-card" aria-hidden="true">
          <div class="showcase-sales">
            <span class="muted">{lang('Sales this month', 'Mauzo ya mwezi huu')}</span>
            <strong class="figure">TSh 48,250,000</strong>
            <SalesBars />
          </div>
          {events.map(({ icon, tone, text, figure }) => (
            <div class="showcase-event">
              <IconBox icon={icon} tone={tone} />
              {text}
              <strong class="figure">{figure}</strong>
            </div>
          ))}
        </div>
      </div>
    </aside>
  );
}
