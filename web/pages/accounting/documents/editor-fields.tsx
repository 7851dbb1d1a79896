/*
 * Draws the optional parts of a document editor: the folded options, terms, payment details and
 * sales person. The fields work on the caller's DocumentForm, so what is typed lands in the values
 * that documentInputOf later turns into a request. Nothing is saved here; only whether the options
 * are folded out is kept outside the form.
 */
import { useSignal } from '@preact/signals';
import { ChevronDown, ChevronRight } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { memberName } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { cleanPaymentDetails, presentPaymentDetails } from '#features/payment-details.ts';
import { Button } from '#ui/actions/button.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { DocumentForm } from './document-values.ts';

interface Props {
  form: DocumentForm;
  /**
   * Begins the id of each field: with `invoice`, the terms get `invoice_termsAndConditions`.
   * Editors shown at the same time need different prefixes, or their ids clash.
   */
  prefix: string;
}

/** Fields that most documents leave alone. */
export function MoreOptions({ startsOpen = false, children }: { startsOpen?: boolean; children: ComponentChildren }) {
  // `startsOpen` counts on the first render only; a later change of it neither opens nor closes
  // the options. While closed, the children are not rendered at all, so whatever must outlast
  // folding belongs in the form.
  const isOpen = useSignal(startsOpen);
  return (
    <Stack gap="small">
      <div>
        <Button
          variant="link"
          icon={isOpen.value ? ChevronDown : ChevronRight}
          aria-expanded={isOpen.value}
          onClick={() => (isOpen.value = !isOpen.value)}
        >
          {lang('More options', 'Chaguo zaidi')}
        </Button>
      </div>
      {isOpen.value && <FormGrid>{children}</FormGrid>}
    </Stack>
  );
}

export function TermsField({ form, prefix }: Props) {
  return (
    <TextAreaField
      id={`${prefix}_termsAndConditions`}
      field={form.fields.termsAndConditions}
      label={lang('Terms & Conditions', 'Vigezo na Masharti')}
      rows={5}
      wide={false}
    />
  );
}

export function PaymentDetailsField({ form, prefix }: Props) {
  const own = form.fields.paymentDetails.value;
  // Both sides are cleaned alike, so a difference that cleaning removes doesn't count as a
  // replacement. The hint also needs `own` to be filled: an empty field shows none.
  const isReplaced = cleanPaymentDetails(presentPaymentDetails(own, tenantSettings.data)) !== cleanPaymentDetails(own);
  return (
    <RichTextField
      id={`${prefix}_paymentDetails_editor`}
      field={form.fields.paymentDetails}
      sanitise={cleanPaymentDetails}
      label={lang('Payment Details', 'Maelezo ya Malipo')}
      hint={
        own &&
        isReplaced &&
        lang(
          'These are your former details. The present ones from Settings → Payment Details will be printed.',
          'Haya ni maelezo yako ya zamani. Yatachapishwa ya sasa kutoka Mipangilio → Maelezo ya Malipo.',
        )
      }
      placeholder={lang(
        'Bank accounts, mobile-money numbers or a pay link',
        'Akaunti za benki, namba za simu za malipo au kiungo cha malipo',
      )}
      wide={false}
    />
  );
}

export function SalesPersonField({ form: { fields }, prefix }: Props) {
  // Fills in the member's name only when the switch goes on over a blank name. Switching off hides
  // the name but keeps it in the form, so switching on again brings back what was typed;
  // documentInputOf sends an empty name meanwhile.
  function offerOwnName(isOn: boolean) {
    if (isOn && fields.salesPersonName.value.trim() === '') fields.salesPersonName.value = memberName();
  }

  return (
    <>
      <SwitchField
        id={`${prefix}_salesPersonEnabled`}
        field={fields.hasSalesPerson}
        label={lang('Show a sales person', 'Onyesha muuzaji')}
        onChange={offerOwnName}
        wide
      />
      {fields.hasSalesPerson.value && (
        <TextField
          id={`${prefix}_salesPersonName`}
          field={fields.salesPersonName}
          label={lang('Sales person', 'Muuzaji')}
          hint={lang(
            'Printed on the document. Change it to record a sale for a colleague.',
            'Huchapishwa kwenye hati. Badilisha kurekodi mauzo ya mwenzako.',
          )}
        />
      )}
    </>
  );
}
