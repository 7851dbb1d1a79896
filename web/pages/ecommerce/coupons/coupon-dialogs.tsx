/*
 * Holds the two coupon forms, one to create and one to edit. Both show the same code, type and
 * value fields and share one check on the value. Creating adds a minimum order and a limit on
 * uses, while editing adds the active switch instead. Codes are tidied on the way out, not while
 * the user types.
 */
import type { StoreCoupon } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { storeData } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { couponIdOf, couponTypes, isActive } from './coupon-terms.ts';

/**
 * The fields both forms have in common. Each form adds its own beside them, so the shared inputs
 * and the check work for either.
 */
interface Terms {
  code: string;
  type: string;
  value: number;
}

/**
 * Turns " karibu10 " into "KARIBU10".
 */
const tidyCode = (code: string) => code.trim().toUpperCase();

/**
 * Zero is refused, and so a new coupon, which starts at 0, cannot be sent until a value is
 * entered. A good value gives false, meaning no message.
 */
const validate = ({ value }: Terms) => ({
  value: !value && lang('Enter a value', 'Weka thamani'),
});

/**
 * The type is read while drawing, so choosing another type swaps the input between percent and
 * money. Both inputs use the same field, so a 10 entered as a percentage stays 10 as an amount.
 */
function TermFields({ fields }: { fields: Fields<Terms> }) {
  const ValueField = fields.type.value === 'percentage' ? PercentField : MoneyField;
  return (
    <>
      <TextField
        wide
        required={lang('Enter a code', 'Weka msimbo')}
        field={fields.code}
        label={lang('Code', 'Msimbo')}
        placeholder="KARIBU10"
      />
      <SelectField<string> field={fields.type} label={WORDS.type()} options={couponTypes.options()} />
      <ValueField required field={fields.value} label={lang('Value', 'Thamani')} />
    </>
  );
}

export function createCoupon() {
  return openFormDialog({
    title: lang('Create Coupon', 'Tengeneza Kuponi'),
    initial: { code: '', type: 'percentage', value: 0, minimum: 0, uses: 0 },
    validate,
    // A minimum or a use limit left at 0 is sent as undefined, meaning none was set. The ∞
    // placeholder says the same for the uses.
    submit: ({ code, type, value, minimum, uses }) =>
      storeData.call('POST /ecommerce/coupons', {
        body: {
          code: tidyCode(code),
          type,
          value,
          minimumOrderAmount: minimum || undefined,
          maximumUses: uses || undefined,
        },
      }),
    // The values arrive as typed, so the code is tidied again to show what was sent.
    success: (_saved, { code }) => lang('Coupon created: ', 'Kuponi imetengenezwa: ') + tidyCode(code),
    failure: lang('Failed to create coupon', 'Imeshindwa kutengeneza kuponi'),
    body: ({ fields }) => (
      <>
        <TermFields fields={fields} />
        <MoneyField field={fields.minimum} label={lang('Minimum order amount', 'Kiasi cha chini cha oda')} />
        <NumberField
          whole
          min={0}
          field={fields.uses}
          label={lang('Maximum uses', 'Kikomo cha matumizi')}
          placeholder="∞"
        />
      </>
    ),
  });
}

/**
 * The value may come as text, so "15" becomes 15. One that is missing or cannot be read becomes 0,
 * which the check then refuses until it is corrected.
 */
const valuesOf = (coupon: StoreCoupon) => ({
  code: coupon.code ?? '',
  type: coupon.type || 'percentage',
  value: Number(coupon.value) || 0,
  is_active: isActive(coupon),
});

/**
 * The type and value are named as a pair for editedRecord, because neither means much alone: 10 is
 * a tenth off as a percentage but a sum of money as a fixed amount.
 */
export function editCoupon(coupon: StoreCoupon) {
  return openFormDialog({
    title: lang('Edit Coupon', 'Hariri Kuponi'),
    initial: valuesOf(coupon),
    record: editedRecord(() => storeData.rows('GET /ecommerce/coupons', 'coupons?'), couponIdOf, coupon, valuesOf, {
      together: ['type', 'value'],
    }),
    validate,
    // The tidied code comes after the spread, so it replaces the typed one. The other values go
    // out as the form holds them.
    submit: (values) =>
      storeData.call('PUT /ecommerce/coupons/:couponId', {
        params: { couponId: couponIdOf(coupon) },
        body: { ...values, code: tidyCode(values.code) },
      }),
    success: lang('Coupon saved', 'Kuponi imehifadhiwa'),
    failure: lang('Failed to save coupon', 'Imeshindwa kuhifadhi kuponi'),
    body: ({ fields }) => (
      <>
        <TermFields fields={fields} />
        <SwitchField field={fields.is_active} label={STORE_WORDS.active()} />
      </>
    ),
  });
}
