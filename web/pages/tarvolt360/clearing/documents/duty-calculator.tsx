/*
 * Estimates import taxes for an HS code and a CIF value, and shows the tariff table the user can
 * consult for a code. DutyCalculator keeps the two inputs in signals and runs computeDuty again on
 * each render they cause; TariffResult merely displays the outcome. From there the code and value
 * can be carried into a new HS line, so an estimate need not be typed twice.
 */
import { useSignal } from '@preact/signals';
import { Plus } from 'lucide-preact';
import { computeDuty, EAC_CET, vatRateOf } from '#contract/fleet/clearing/customs-duty.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { codeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openForm } from '../../register/openers.ts';
import { mayKeep } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { vatSettings } from '../clearing-data.ts';

/**
 * The label is a pair of texts spread into lang; an empty one gives way to "Unclassified". The
 * button hands over the code and CIF value but not the taxes, because the customsHsLine form
 * computes those itself with the same computeDuty and VAT settings.
 */
function TariffResult({ duty }: { duty: ReturnType<typeof computeDuty> }) {
  const { hsCode, cif, matched } = duty;
  return (
    <>
      <div>
        <strong>{lang(...duty.label) || lang('Unclassified', 'Haijaainishwa')}</strong>
        <div class="muted">{`HS ${hsCode || '-'} · ${lang('matched', 'imelingana na')} ${matched || '-'}`}</div>
      </div>
      {!duty.exact && (
        <Notice tone="warning">
          {lang(
            'Chapter-level estimate — confirm the exact heading in TANCIS.',
            'Makadirio ya sura — thibitisha msimbo kamili kwenye TANCIS.',
          )}
        </Notice>
      )}
      <Facts
        layout="rows"
        facts={[
          {
            label: lang(`Import duty · ${duty.dutyRate}% of CIF`, `Ushuru wa forodha · ${duty.dutyRate}% ya CIF`),
            value: formatMoney(duty.dutyAmount),
          },
          { label: `${TRADE.excise()} · ${duty.exciseRate}%`, value: formatMoney(duty.exciseAmount) },
          { label: `VAT · ${duty.vatRate}%`, value: formatMoney(duty.vatAmount) },
          { label: lang('Total taxes', 'Jumla ya kodi'), value: formatMoney(duty.totalTax) },
          {
            label: lang('Estimated landed cost', 'Makadirio ya gharama kamili'),
            value: formatMoney(duty.landed),
            strong: true,
          },
        ]}
      />
      {mayKeep('customs_hs_line') && (
        <Button icon={Plus} onClick={() => openForm('customsHsLine', { hsCode, customsValueAmount: cif })}>
          {lang('Create HS line from this', 'Unda mstari wa HS kwa haya')}
        </Button>
      )}
    </>
  );
}

export function DutyCalculator() {
  const hsCode = useSignal('');
  // Null means that nothing was entered, which differs from an entered 0. The result appears as
  // soon as there is a code or a value, so a CIF of 0 without a code shows it too, and computeDuty
  // may be given an empty code or a null value.
  const cif = useSignal<number | null>(null);
  const rate = vatRateOf(vatSettings());
  return (
    <Card title={lang('EAC CET duty & VAT calculator', 'Kikokotoo cha ushuru wa EAC na VAT')}>
      <FormGrid>
        <TextField label={TRADE.hsCode()} field={hsCode} placeholder="8703.23" />
        <MoneyField label={lang('CIF value', 'Thamani ya CIF')} field={cif} nullable />
      </FormGrid>
      {hsCode.value || cif.value !== null ? (
        <TariffResult duty={computeDuty(hsCode.value, cif.value, vatSettings())} />
      ) : (
        <p class="muted">
          {lang(
            `Enter an HS code and CIF value to compute duty, excise and VAT (EAC CET, VAT ${rate}%).`,
            `Weka msimbo wa HS na thamani ya CIF kukokotoa ushuru na VAT (EAC CET, VAT ${rate}%).`,
          )}
        </p>
      )}
    </Card>
  );
}

/**
 * Rows of EAC_CET are tuples read by position: prefix, duty, excise, English text, Swahili text.
 * The prefix is also the row key, so it has to be unique in the table. An excise of 0 is passed on
 * as undefined, while a duty of 0 stays a number, since a zero duty rate is information in itself.
 */
export function HsCatalogue() {
  const format = (rate: number) => `${rate}%`;
  return (
    <RecordList<(typeof EAC_CET)[number]>
      heading={lang('HS tariff reference', 'Viwango vya ushuru')}
      source={EAC_CET}
      pageSize={10}
      rowKey={([prefix]) => prefix}
      columns={[
        codeColumn(lang('HS prefix', 'Kianzio cha HS'), ([prefix]) => prefix),
        textColumn(lang('Goods', 'Bidhaa'), ([, , , english, swahili]) => lang(english, swahili)),
        numberColumn(TRADE.duty(), ([, duty]) => duty, { format }),
        numberColumn(TRADE.excise(), ([, , excise]) => excise || undefined, { format }),
      ]}
    />
  );
}
