/*
 * Draws two small buttons at the right, one for the SMS sender settings and one that shows the SMS
 * balance and leads to the credits section. The balance is read from shared state, and no load is
 * started here.
 */
import { Tag, Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { smsBalance, smsBalanceText } from '#features/sms-credits/sms-balance.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/screen/layout.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { crmOpenSenderConfig } from '../openers.ts';

/** Above every section. A phone has no room: its home offers the credits. */
export function BalanceBar() {
  if (isPhoneLayout.value) return null;
  // While the balance is unknown the button shows a dash, because a zero would read as having no
  // credits left.
  const balance = smsBalance.data;
  return (
    <Row justify="end" gap="tight">
      <Button size="small" variant="ghost" icon={Tag} onClick={() => crmOpenSenderConfig()}>
        {lang('SMS sender', 'Mtumaji wa SMS')}
      </Button>
      <Button
        id="crmHeaderSmsBalanceCard"
        size="small"
        variant="ghost"
        icon={Wallet}
        onClick={() => showSection('sms-credits')}
      >
        {`${WORDS.balance()}: ${balance ? smsBalanceText(balance) : '—'}`}
      </Button>
    </Row>
  );
}
