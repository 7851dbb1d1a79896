/*
 * Shows the sender name and the SMS balance as two small buttons, one opening the sender dialog
 * and the other the credits section. Both texts come from shared data and fall back to a dash or a
 * word when there is nothing to show.
 */
import { Tag, Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { smsBalance, smsBalanceText } from '#features/sms-credits/sms-balance.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/screen/layout.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openSenderIdConfig, tenantSenderName } from './openers.ts';

/**
 * The state is tested before the name, because the name is empty in three cases: a failed load
 * gives a dash, a load under way gives the loading word, and loaded settings without a name give
 * the hint to set one up.
 */
function senderText(): string {
  const { status } = notificationSettings.state.value;
  if (status !== 'loaded') return status === 'failed' ? '—' : WORDS.loading();
  return tenantSenderName() || lang('Not configured — set up in Settings', 'Halijawekwa — liweke kwenye Mipangilio');
}

/** The credits and the sender name, above every section. A phone has no room: its menu and home offer both. */
export function SenderBar() {
  if (isPhoneLayout.value) return null;
  return (
    <Row justify="end" gap="tight">
      <Button id="msg-sender-name" size="small" variant="ghost" icon={Tag} onClick={() => openSenderIdConfig()}>
        {`${lang('Sender', 'Mtumaji')}: ${senderText()}`}
      </Button>
      <Button id="msg-sms-balance" size="small" variant="ghost" icon={Wallet} onClick={() => showSection('credits')}>
        {`${WORDS.balance()}: ${smsBalance.data ? smsBalanceText(smsBalance.data) : '—'}`}
      </Button>
    </Row>
  );
}
