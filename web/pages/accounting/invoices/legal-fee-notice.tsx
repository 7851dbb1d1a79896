import { useEffect } from 'preact/hooks';
import { legalFeeTax } from '#contract/attorneys/legal-fee-tax.ts';
import { lang } from '#core/language.ts';
import { isPassing } from '#core/requests/request.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import { isBlankRow, isItemRow, type ItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { accountingData } from '../accounting-api.ts';
import type { DocumentForm } from '../documents/document-values.ts';

const firmSettings = accountingData.resource('GET /attorneys/settings', { bare: true });
/** What was last read: a shop whose connection fails need not hear of legal fees. */
const wasFirm = companyCopy<boolean>('vexla-setting-law-firm:');

/** A line that was just added. A chosen "No Tax" has an id of its own, and stays. */
const isNewLine = (row: SheetRow) => isItemRow(row) && isBlankRow(row) && row.taxRate === 0 && !row.taxId;

const wholePercent = (rate: number) => `${Math.round(rate * 100)}%`;

/** Every company has the law-firm module, so only one that has saved Tanzania as its bar country counts as a firm. */
export function LegalFeeNotice({ form }: { form: DocumentForm }) {
  const applies = firmSettings.data?.barCountry === 'TZ';
  const { vatRate, professionalWhtRate } = legalFeeTax(firmSettings.data?.tax);

  const { rows } = form.fields;
  const hasNewLine = rows.value.some(isNewLine);

  function addVat(isDue: (row: ItemRow) => boolean) {
    const taxed = rows.value.map((row) =>
      isItemRow(row) && row.taxRate === 0 && isDue(row) ? { ...row, taxRate: vatRate, taxId: '' } : row,
    );
    if (form.dirty.value) rows.value = taxed;
    // Closing an untouched invoice asks nothing.
    else form.reset({ ...form.values, rows: taxed });
  }

  useEffect(() => {
    if (firmSettings.data) wasFirm.write(applies || null);
  }, [firmSettings.data]);
  useEffect(() => {
    if (applies) addVat(() => true);
  }, [applies]);
  useEffect(() => {
    if (applies && hasNewLine) addVat(isNewLine);
  }, [applies, hasNewLine]);

  const state = firmSettings.state.value;
  // Who may not open the law-firm module sells no legal services.
  if (state.status === 'failed' && isPassing(state.failure) && wasFirm.read()) {
    return (
      <Notice
        tone="warning"
        actions={
          <Button size="small" onClick={() => firmSettings.reload()}>
            {WORDS.retry()}
          </Button>
        }
      >
        {lang(
          'Could not check whether legal fees need VAT here.',
          'Imeshindwa kuangalia kama ada za kisheria zinahitaji VAT hapa.',
        )}
      </Notice>
    );
  }
  if (!applies) return null;
  return (
    <Notice title={lang('Tax on legal fees is compulsory', 'Kodi kwenye ada za kisheria ni ya lazima')}>
      {lang('Legal fee lines default to ', 'Mistari ya ada za kisheria huanza na ')}
      <b>VAT {wholePercent(vatRate)}</b>
      {'. '}
      {lang('Clients who are withholding agents may deduct ', 'Wateja ambao ni mawakala wa zuio wanaweza kukata ')}
      <b>{lang('professional WHT ', 'kodi ya zuio ya huduma za kitaalamu ') + wholePercent(professionalWhtRate)}</b>
      {lang(' on the fee base when paying. ', ' ya ada wanapolipa. ')}
      {lang('Court disbursements stay zero-rated.', 'Gharama za mahakama zinabaki na kiwango cha sifuri.')}
    </Notice>
  );
}
