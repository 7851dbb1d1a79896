/*
 * Shows, without letting anyone change it here, whether SMS, WhatsApp and the payment gateways are
 * set up for the company. Each service is one Connection row with a name, a detail and a badge.
 * whatsAppLook and gatewayLook turn the stored settings into that badge.
 */
import type { GatewayState } from '#contract/payments/gateways.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { lendingData } from '../lending-data.ts';

/**
 * The keys are compared with provider names in lower case, so a new key must be in lower case too.
 * The order here is the order of the rows.
 */
const GATEWAYS = { azampay: 'AzamPay', selcom: 'Selcom', clickpesa: 'ClickPesa', tigopesa_direct: 'Tigo Pesa' };

/**
 * Only the good states are named here, with their tone third. gatewayLook picks the tone for a
 * state that has none.
 */
const gatewayStates = vocabulary({
  active: ['Active', 'Hai', 'success'],
  verified: ['Verified', 'Imethibitishwa', 'success'],
});

const configured = () => lang('Configured', 'Imesanidiwa');
const setUpElsewhere = () =>
  lang("They are set up in the company's Settings.", 'Husanidiwa kwenye Mipangilio ya kampuni.');

/**
 * An undefined state is how a caller says that nothing is set up; the badge then reads "Not
 * configured" and has no tone.
 */
function Connection({ name, detail, state }: { name: string; detail?: string; state: BadgeLook | undefined }) {
  return (
    <Item
      title={name}
      detail={detail}
      trailing={<Badge tone={state?.tone}>{state?.label ?? lang('Not configured', 'Haijasanidiwa')}</Badge>}
    />
  );
}

function whatsAppLook({ activeProvider, connections = [] }: ReplyOf<'GET /whatsapp/settings'>) {
  // Prefers an active connection and otherwise takes the first. With no connections line is
  // undefined, and only the provider is left for the detail.
  const line = connections.find(({ status }) => status === 'active') ?? connections[0];
  // The badge depends on the active provider alone, not on the status of the line chosen above.
  const state: BadgeLook | undefined = activeProvider
    ? { label: lang('Connected', 'Imeunganishwa'), tone: 'success' }
    : undefined;
  // Takes the first of the three that is not empty, so an empty phone number falls through to the
  // id and then to the masked number.
  return { detail: dotted(line?.phoneNumber || line?.phoneNumberId || line?.maskedPhoneNumber, activeProvider), state };
}

/**
 * SMS and WhatsApp come from two resources, each in its own Loaded, so neither row waits for the
 * other's data.
 */
export function MessageConnections() {
  const whatsApp = lendingData.useResource('GET /whatsapp/settings');
  return (
    <Card title={lang('Senders', 'Watumaji')} description={setUpElsewhere()}>
      <Loaded resource={notificationSettings}>
        {({ sms }) => (
          <ItemList>
            <Connection
              name="SMS"
              detail={dotted(sms?.senderName, sms?.maskedUsername)}
              state={sms && { label: dotted(configured(), sms.provider), tone: 'success' }}
            />
          </ItemList>
        )}
      </Loaded>
      <Loaded resource={whatsApp}>
        {(reply) => (
          <ItemList>
            <Connection name="WhatsApp" {...whatsAppLook(reply)} />
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}

function gatewayLook({ status }: GatewayState): BadgeLook {
  // The default applies only when the vocabulary gives no tone: 'failed' becomes danger and
  // anything else warning.
  const { label, tone = status === 'failed' ? 'danger' : 'warning' } = gatewayStates.look(status);
  // Credentials stored without a status are still shown as configured.
  return { label: status ? label : configured(), tone };
}

export function GatewayConnections() {
  return (
    <Card title={lang('Payment gateways', 'Njia za malipo mtandaoni')} description={setUpElsewhere()}>
      <Loaded resource={gatewaySettings}>
        {({ credentials = [] }) => (
          <ItemList>
            {Object.entries(GATEWAYS).map(([key, name]) => {
              // If a provider has several entries, the last in the list counts. 'Selcom' matches
              // the key selcom, and a gateway without an entry is shown as not configured.
              const stored = credentials.findLast(({ provider }) => provider.toLowerCase() === key);
              return <Connection key={key} name={name} state={stored && gatewayLook(stored)} />;
            })}
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}
