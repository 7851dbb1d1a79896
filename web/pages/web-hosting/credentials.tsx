/*
 * Shows a card for each hosting service, from which the member can fetch the cPanel username and
 * password or open a dialog to change the password. The `service` value in the section query
 * decides which card starts open, and from then on each card keeps its own shown or hidden state.
 * The request for credentials belongs to a component that is rendered only inside an open card, so
 * a closed card asks the server for nothing. The password dialog depends on nothing but a service
 * id, which lets code outside this screen open it too.
 */
import { useSignal } from '@preact/signals';
import type { Id } from '#contract/hosting/billing.ts';
import type { HostingService } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { sectionQuery } from '#core/page-navigation.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { buyAction, byMember, emptyText, hosting, linkAction, panelLinks, serviceName, services } from './account.ts';

/**
 * The validator compares against this number, but its message spells out 12 in both languages, so
 * the three have to change together.
 */
const SHORTEST_PASSWORD = 12;

/**
 * Needs just the service id, because the dialog holds its own form state. The promise from
 * openFormDialog is dropped with `void`, so a caller returns at once and cannot learn from here
 * whether the password was changed.
 */
export function changePassword(id: Id) {
  void openFormDialog({
    title: lang('Change password', 'Badilisha nenosiri'),
    size: 'small',
    submitLabel: lang('Change password', 'Badilisha nenosiri'),
    initial: { newPassword: '' },
    description: lang(
      `Change cPanel password for service ${id}? This may disconnect active FTP/email clients.`,
      `Badilisha nenosiri la cPanel la huduma ${id}? Programu za FTP na barua pepe zinaweza kukatika.`,
    ),
    // The length is taken as typed, without trimming, so spaces count. Eleven characters give the
    // message; twelve make the comparison false, and that false is the field's result instead of a
    // message.
    validate: ({ newPassword }) => ({
      newPassword:
        newPassword.length < SHORTEST_PASSWORD &&
        lang('Password must be at least 12 characters', 'Nenosiri liwe na angalau herufi 12'),
    }),
    // The fields of byMember() are spread first, so the service id and the new password are the
    // values that stand if a name ever occurs twice.
    submit: ({ newPassword }) =>
      worded(
        hosting.call('POST /web-hosting/cpanel/password', { body: { ...byMember(), whmcsServiceId: id, newPassword } }),
      ),
    success: lang('Password changed', 'Nenosiri limebadilishwa'),
    failure: { opening: lang('Could not change password: ', 'Imeshindwa kubadilisha nenosiri: ') },
    body: ({ fields }) => (
      <PasswordField
        field={fields.newPassword}
        label={lang('New cPanel password', 'Nenosiri jipya la cPanel')}
        autoComplete="new-password"
      />
    ),
  });
}

const copyButton = (text: string) => (
  <Button variant="link" size="small" onClick={() => copyText(text)}>
    {lang('Copy', 'Nakili')}
  </Button>
);

/**
 * Holds the request as a hook, which is why it is a component of its own: CredentialsCard renders
 * it conditionally, whereas a hook placed directly in the card would run for closed cards as well.
 */
function Revealed({ serviceId }: { serviceId: Id }) {
  const credentials = hosting.useResource('GET /web-hosting/credentials/:serviceId', { params: { serviceId } });
  // A reply without a username shows an empty field. A missing or empty password shows the notice
  // in place of a password field, so there is no copy button with nothing to copy.
  return (
    <Loaded resource={credentials} failed={lang('Could not fetch', 'Imeshindwa kuleta')}>
      {({ username = '', password }) => (
        <Stack>
          <TextField
            value={username}
            readOnly
            label={lang('Username', 'Jina la mtumiaji')}
            labelAction={copyButton(username)}
          />
          {password ? (
            <PasswordField
              value={password}
              readOnly
              label={lang('Password', 'Nenosiri')}
              labelAction={copyButton(password)}
            />
          ) : (
            <Notice>
              {lang(
                'WHMCS returned no password — use Change Password below to set one.',
                'WHMCS haina nenosiri — tumia Badilisha nenosiri kuliweka.',
              )}
            </Notice>
          )}
        </Stack>
      )}
    </Loaded>
  );
}

/**
 * The fetch is tied to the card being open, while changing the password and the two panel links
 * are offered in either state.
 */
function CredentialsCard({ service, isOpened }: { service: HostingService; isOpened: boolean }) {
  const { id = '' } = service;
  // The prop is just the starting value: useSignal ignores its argument after the first render. A
  // later change of isOpened therefore has no effect on a mounted card, and the key given in View
  // is what makes a new query count.
  const isShown = useSignal(isOpened);
  const { cpanel, webmail } = panelLinks(service);
  return (
    <Card title={serviceName(service)} description={service.domain}>
      <Stack>
        {isShown.value ? (
          <Revealed serviceId={id} />
        ) : (
          <Text tone="neutral">
            {lang(
              'Click Show credentials to fetch your cPanel username & password from WHMCS.',
              'Bonyeza Onyesha taarifa kupata jina la mtumiaji na nenosiri la cPanel.',
            )}
          </Text>
        )}
        <Row>
          <ActionButtons
            actions={[
              {
                label: isShown.value ? lang('Hide', 'Ficha') : lang('Show credentials', 'Onyesha taarifa'),
                // Hiding removes Revealed from the page, and showing again mounts a new one.
                run: () => (isShown.value = !isShown.value),
              },
              { label: lang('Change password', 'Badilisha nenosiri'), run: () => changePassword(id) },
              linkAction('cPanel', cpanel),
              linkAction('Webmail', webmail),
            ]}
          />
        </Row>
      </Stack>
    </Card>
  );
}

export function View() {
  // Reading the signal while rendering subscribes the view, so a move to another service within
  // this section renders it again. The value is text, hence String(service.id) in the comparison;
  // without a `service` value no card starts open. The value is also part of each key: when it
  // goes from 7 to 9, the card of service 9 changes its key from "9 7" to "9 9", mounts afresh and
  // starts open. The other cards are remounted too, so one opened by hand closes.
  const opened = sectionQuery.value.get('service');
  return (
    <Screen title={lang('Credentials', 'Taarifa za kuingia')}>
      <Loaded resource={services}>
        {(held) =>
          held.length === 0 ? (
            <EmptyState action={<ActionButtons actions={[buyAction()]} />}>
              {emptyText(
                lang('No active services yet. Buy hosting first.', 'Bado hakuna huduma. Nunua hosting kwanza.'),
                lang(' Place an order first.', ' Weka oda kwanza.'),
              )}
            </EmptyState>
          ) : (
            <Grid align="start">
              {held.map((service) => (
                <CredentialsCard
                  key={`${service.id} ${opened}`}
                  service={service}
                  isOpened={opened === String(service.id)}
                />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}
