/*
 * Edits the payment instructions as rich text, with a preview below the editor. The HTML goes
 * through tidy when it is read, when it is written and when it is previewed, so the preview shows
 * the same markup that a save would send. Once saved, the copies that older releases left on the
 * device are dropped.
 */
import { Eye } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { writeStored } from '#core/storage/storage.ts';
import { changedPaymentDetails, companyPaymentDetails, normalizeHtml } from '#features/payment-details.ts';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingsForm } from '../frame/settings-form.tsx';

/**
 * Sanitises first and normalises the result, so what is normalised is the markup that was let
 * through.
 */
const tidy = (html: string) => normalizeHtml(sanitizeRichTextHtml(html));

/** Earlier releases kept the instructions on the device. Bank details must come from the server alone. */
function forgetLocalCopies(): void {
  // Runs as onSaved, so opening this screen and leaving without a save clears nothing.
  for (const key of ['vexla-setting-paymentDetails', 'vexla-setting-invoicePaymentDetails']) writeStored(key, null);
}

/**
 * Expects HTML that tidy has already been over. An empty string shows a line of text instead of an
 * empty box.
 */
function Preview({ html }: { html: string }) {
  return (
    <Notice
      id="settings-payment-details-preview"
      tone="neutral"
      icon={Eye}
      title={lang('As your customers will see it', 'Jinsi wateja wako watakavyoona')}
    >
      {html ? <SafeHtml html={html} /> : lang('No payment details set yet.', 'Bado hakuna maelezo ya malipo.')}
    </Notice>
  );
}

/**
 * write skips the values as opened and gives changedPaymentDetails the stored settings, its third
 * argument, together with the tidied HTML.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Payment Details', 'Maelezo ya Malipo')}
      description={lang(
        'The bank and mobile-money instructions printed on your documents.',
        'Maelekezo ya benki na pesa kwa simu yanayochapishwa kwenye hati zako.',
      )}
    >
      <SettingsForm
        afresh
        read={(settings) => ({ html: tidy(companyPaymentDetails(settings)) })}
        write={({ html }, _before, stored) => changedPaymentDetails(stored, tidy(html))}
        onSaved={forgetLocalCopies}
        failure={lang('Failed to save payment details.', 'Imeshindwa kuhifadhi maelezo ya malipo.')}
      >
        {({ fields, values }) => (
          <>
            <RichTextField
              id="tenant_payment_details_editor"
              field={fields.html}
              label={lang('Payment instructions', 'Maelekezo ya malipo')}
              hint={lang(
                'Leave a blank line between two ways to pay.',
                'Acha mstari mtupu kati ya njia mbili za malipo.',
              )}
            />
            <Preview html={tidy(values.html)} />
          </>
        )}
      </SettingsForm>
    </Screen>
  );
}
