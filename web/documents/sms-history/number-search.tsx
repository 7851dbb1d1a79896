/*
 * Searches the numbers that were sent an SMS while the user types, and hands the chosen one to the
 * drawer. Each change of text or number clears the old matches, cancels the search in progress and
 * starts a new wait.
 */
import { useEffect, useState } from 'preact/hooks';
import type { SmsRecipient } from '#contract/documents/sms-history.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';

const FEWEST_CHARACTERS = 3;
const QUIET_MS = 250;

/** Points the drawer at another number that has been sent an SMS. */
export function NumberSearch({ phone, onChoose }: { phone: string; onChoose: (phone: string) => void }) {
  const [typed, setTyped] = useState(phone);
  // Undefined means no answer yet and shows nothing; an empty list means that the search found
  // nothing and says so.
  const [matches, setMatches] = useState<SmsRecipient[]>();
  const q = typed.trim();

  useEffect(() => {
    setMatches(undefined);
    // The box starts out with the drawer's own number, so opening the drawer does not set off a
    // search.
    if (q.length < FEWEST_CHARACTERS || q === phone) return undefined;
    const search = new AbortController();
    const timer = setTimeout(async () => {
      const options = { query: { q, limit: 25 }, signal: search.signal };
      const found = await companyData.rows('GET /bulk-sms/recipients', 'recipients?', options);
      // An answer can arrive after its search was cancelled and must not replace newer matches. A
      // failed search leaves the list undefined.
      if (found.ok && !search.signal.aborted) setMatches(found.data);
    }, QUIET_MS);
    // Clearing the timer stops a search that has not begun, aborting stops one that is already
    // under way.
    return () => {
      clearTimeout(timer);
      search.abort();
    };
  }, [q, phone]);

  // Sets the text along with the drawer's number, so the two are equal again and the effect clears
  // the matches without searching anew.
  function choose(number: string) {
    setTyped(number);
    onChoose(number);
  }

  return (
    <>
      <SearchBox value={typed} onInput={setTyped} placeholder={lang('Find another number', 'Tafuta namba nyingine')} />
      {matches?.length === 0 && (
        <Text tone="neutral">{lang('No SMS found for that number.', 'Hakuna SMS kwa namba hiyo.')}</Text>
      )}
      {Boolean(matches?.length) && (
        <ItemList>
          {matches?.map(({ recipientPhoneNumber: number, totalMessages }) => (
            <Item
              key={number}
              title={formatPhone(number)}
              trailing={lang(`${totalMessages} msg`, `jumbe ${totalMessages}`)}
              onClick={() => choose(number)}
            />
          ))}
        </ItemList>
      )}
    </>
  );
}
