/*
 * Shows a saved WHMCS connection as a card: a title, a sentence that depends on whether the
 * inbound secret is stored, and a list of facts. All of it comes from the one record passed in.
 * The credentials appear only as stored or missing, taken from flags, so the card never holds
 * their text. Empty fields get a fallback text, and the edit button is there only when the caller
 * passes a handler.
 */
import type { Connection } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';

/**
 * An absent flag counts as missing, just like false.
 */
const stored = (isStored?: boolean) => (isStored ? lang('stored', 'imehifadhiwa') : lang('missing', 'inakosekana'));

const credentialsOf = ({ hasApiIdentifier, hasApiSecret }: Connection) =>
  `${lang('Identifier', 'Kitambulisho')}: ${stored(hasApiIdentifier)} • ${lang('Secret', 'Siri')}: ${stored(hasApiSecret)}`;

/** A saved connection. Its form opens on request, since nothing in it needs a daily look. */
export function ConnectionSummary({ saved, onEdit }: { saved: Connection; onEdit?: () => void }) {
  // The defaults replace undefined, so that join has a list to work on. An empty list joins to an
  // empty string, which is falsy, so the next choice after || is shown. For the sources that is
  // the base URL, and for the ranges it is the word for open.
  const { baseUrl, allowedSourceUrls = [], inboundAllowedIpCidrs: ranges = [], hasInboundSharedSecret } = saved;
  return (
    <Card
      id="connectionReadyBanner"
      title={baseUrl || lang('WHMCS connection is active.', 'Muunganisho wa WHMCS uko hai.')}
      description={
        hasInboundSharedSecret
          ? lang(
              'Saved settings are active. Download the hook file or copy the saved secret without retyping it.',
              'Mipangilio iliyohifadhiwa inatumika. Pakua faili la matukio au nakili siri bila kuiandika tena.',
            )
          : lang(
              'Connection is saved, but the inbound hook secret is still missing.',
              'Muunganisho umehifadhiwa, lakini siri ya matukio bado haipo.',
            )
      }
      actions={onEdit && <Button onClick={onEdit}>{WORDS.edit()}</Button>}
    >
      <Facts
        facts={[
          { label: lang('Credentials', 'Taarifa za kuingia'), value: credentialsOf(saved) },
          { label: WORDS.currency(), value: saved.defaultCurrencyCode || 'TZS' },
          {
            label: lang('Inventory category', 'Kundi la stoki'),
            value: saved.inventoryPublishDefaultCategory || lang('Category not set', 'Kundi halijawekwa'),
          },
          {
            label: lang('Events accepted from', 'Matukio yanapokelewa kutoka'),
            value: allowedSourceUrls.join(', ') || baseUrl || lang('Base URL only', 'Anwani ya WHMCS pekee'),
          },
          {
            label: lang('Allowed IP ranges', 'Safu za IP zinazoruhusiwa'),
            value: ranges.join(', ') || lang('Open', 'Zote'),
          },
        ]}
      />
    </Card>
  );
}
