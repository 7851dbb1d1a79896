/*
 * Shows the sender's name, logo and reply address in a folding strip, with a notice that depends
 * on which mail route is set up. The branding resource belongs to the module, so it is shared by
 * all strips and outlives a single composer.
 */
import { lang } from '#core/language.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { crmData } from '#features/crm-data.ts';
import { Text } from '#ui/display/text.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import './identity-strip.css';

const identity = crmData.resource('GET /email/branding');

/** Under whose name the mail goes out. It opens by itself when nothing could send it. */
export function IdentityStrip() {
  // Nothing is drawn while loading, so the text about an unavailable identity does not flash up
  // before the reply.
  if (identity.state.value.status === 'loading') return null;
  const { branding, tenantSmtpConfigured, platformFallbackAvailable } = identity.data ?? {};
  const details = ` · ${lang('Details', 'Maelezo')}`;
  // Covers a failed request, where data is missing altogether, as well as a reply without
  // branding.
  if (!branding) {
    return (
      <details id="crmEmailBrandStrip" class="identity-strip">
        <summary>{lang('Sending identity unavailable', 'Jina la mtumaji halipatikani') + details}</summary>
        {lang(
          'Sending identity unavailable — the email will still go out under your company name.',
          'Jina la mtumaji halipatikani — barua pepe itatumwa kwa jina la kampuni yako.',
        )}
      </details>
    );
  }

  // A missing flag counts as false. With no own SMTP but a platform fallback, this is false: the
  // strip stays folded and holds the neutral hint. With neither, it opens and shows the danger
  // text.
  const hasNoSender = !tenantSmtpConfigured && !platformFallbackAvailable;
  // When no usable address comes back, the image is left out and the name stands alone.
  const logo = safeImageUrl(branding.companyLogo);
  return (
    <details id="crmEmailBrandStrip" class="identity-strip" open={hasNoSender}>
      <summary>
        {logo && <img src={logo} alt="" />}
        {lang('Sent as ', 'Inatumwa kama ')}
        <strong>{branding.companyName || lang('your company', 'kampuni yako')}</strong>
        {details}
      </summary>
      <Stack gap="tight">
        {branding.companyEmail && <span>{lang('Replies go to ', 'Majibu yanaenda kwa ') + branding.companyEmail}</span>}
        {hasNoSender && (
          <Text strong tone="danger">
            {lang(
              'No email sender configured — connect SMTP under Settings → Integrations.',
              'Hakuna mtumaji wa barua pepe — unganisha SMTP kwenye Mipangilio → Miunganisho.',
            )}
          </Text>
        )}
        {!tenantSmtpConfigured && !hasNoSender && (
          <Text tone="neutral">
            {lang(
              'Sent through Vexla mail. Connect your own SMTP in Settings to send from your domain.',
              'Inatumwa kupitia Vexla. Unganisha SMTP yako kwenye Mipangilio ili kutuma kutoka kikoa chako.',
            )}
          </Text>
        )}
      </Stack>
    </details>
  );
}
