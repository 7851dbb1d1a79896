/*
 * Shows the terms of the referral programme as three short items on the account, the earnings and
 * the payouts, with a link back to the entrance. The page only words the rules and enforces none
 * of them. Its statements about statuses and the default payout method describe the dashboard, so
 * a change there may need a change here. Each text stands in English and in Swahili, and both have
 * to be kept in step.
 */
import { lang } from '#core/language.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { BRAND } from '../referrer-session.ts';

export function Terms() {
  return (
    <AuthFrame
      brand={BRAND}
      title={lang('Programme terms', 'Masharti ya mpango')}
      alternative={<a href="/referrals/">{WORDS.back()}</a>}
    >
      <ItemList>
        <Item
          title={lang('Your account', 'Akaunti yako')}
          detail={lang(
            'A referrer’s account is personal, and separate from any workspace. Keep its password to yourself.',
            'Akaunti yako ya mpango huu ni yako binafsi, tofauti na ya kampuni yoyote. Usimpe mtu nenosiri lake.',
          )}
        />
        <Item
          title={lang('Earnings', 'Mapato')}
          detail={lang(
            'You earn from the businesses that you bring to Vexla. Your dashboard shows each earning and its status.',
            'Unapata kipato kutokana na biashara unazoleta Vexla. Dashibodi yako huonyesha kila pato na hali yake.',
          )}
        />
        <Item
          title={lang('Payouts', 'Malipo')}
          detail={lang(
            'Earnings are paid through ClickPesa to your default payout method. Check its number and name before you save it.',
            'Mapato hulipwa kupitia ClickPesa kwenye njia yako kuu ya malipo. Hakiki namba na jina kabla ya kuhifadhi.',
          )}
        />
      </ItemList>
    </AuthFrame>
  );
}
