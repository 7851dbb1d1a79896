import { useEffect } from 'preact/hooks';
import { legalFeeTax } from '#contract/attorneys/legal-fee-tax.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { isItemRow } from '#features/line-sheet/sheet-row.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { DocumentForm } from '../documents/document-values.ts';

const firmSettings = companyData.resource('GET /attorneys/settings', { bare: true });

const wholePercent = (rate: number) => `${Math.round(rate * 100)}%`;

/** Every company has the law-firm module, so only one that has saved Tanzania as its bar country counts as a firm. */
export function LegalFeeNotice({ form }: { form: DocumentForm }) {
  const applies = firmSettings.data?.barCountry === 'TZ';
  const { vatRate, professionalWhtRate } = legalFeeTax(firmSettings.data?.tax);

  function taxUntaxedLines() {
    const { rows } = form.fields;
    rows.value = rows.value.map((row) =>
      isItemRow(row) && row.taxRate === 0 ? { ...row, taxRate: vatRate, taxId: '' } : row,
    );
  }

  useEffect(() => {
    if (applies) taxUntaxedLines();
  }, [applies]);

  if (!applies) return null;
  return (
    <Notice title={lang('Tax on legal fees is compulsory', 'Kodi kwenye ada za kisheria ni ya lazima')}>
      {lang('Legal fee lines default to ', 'Mistari ya ada za kisheria huanza na ')}
      <b>VAT {wholePercent(vatRate)}</b>
      {'. '}
      {lang('Clients who are withholding agents may deduct ', 'Wateja ambao ni mawakala wa zuio wanaweza kukata ')}
      <b>{lang('professional WHT ', 'kodi ya zuio ya utaalamu ') + wholePercent(professionalWhtRate)}</b>
      {lang(' on the fee base when paying. ', ' ya ada wanapolipa. ')}
      {lang('Court disbursements stay zero-rated.', 'Gharama za mahakama zinabaki na kiwango cha sifuri.')}
    </Notice>
  );
}
