/*
 * Draws the WhatsApp screen, which switches between the inbox and the campaign list and offers a
 * way to connect while there is no sender line. The campaign form and the opt-outs drawer are
 * imported when their action is run, which keeps them out of the screen's own load.
 */
import { signal } from '@preact/signals';
import { BellOff, FlaskConical } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ConnectNotice } from '#features/whatsapp/connect-notice.tsx';
import { senderLines } from '#features/whatsapp/sender-lines.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { CampaignList } from './campaign-list.tsx';
import { Inbox } from './inbox.tsx';

/**
 * Lives outside the component, so the chosen tab outlasts a visit to the screen and newCampaign
 * can change it too.
 */
const view = signal<'inbox' | 'campaigns'>('inbox');

/**
 * The tab changes before the import, so the campaign list is already behind the form when it
 * opens. The action ends once the form is open and does not wait for it to close.
 */
async function newCampaign(): Promise<void> {
  view.value = 'campaigns';
  void (await import('./campaign-form.tsx')).openWhatsAppCampaignForm();
}

async function showOptOuts(): Promise<void> {
  void (await import('./opt-outs.tsx')).openOptOuts();
}

export function View() {
  useFresh(senderLines);
  // Undefined both before the lines have loaded and when there are none, and then the sandbox
  // entry is left out. The connect notice below is stricter: it needs a loaded list of length 0.
  const sandboxUrl = senderLines.data?.[0]?.sandboxUrl;
  return (
    <Screen
      id="tab-whatsapp"
      title="WhatsApp"
      mainAction={{ label: lang('New Campaign', 'Kampeni Mpya'), run: newCampaign }}
      moreActions={[
        { label: lang('Opt-outs', 'Waliojiondoa'), icon: BellOff, run: showOptOuts },
        sandboxUrl !== undefined && {
          label: lang('Sandbox: write in', 'Majaribio: andika kama mteja'),
          icon: FlaskConical,
          run: () => openExternal(sandboxUrl),
        },
      ]}
    >
      {senderLines.data?.length === 0 && <ConnectNotice onConnected={senderLines.invalidate} />}
      <Tabs
        label="WhatsApp"
        value={view.value}
        onChange={(next) => (view.value = next)}
        options={[
          { value: 'inbox', label: lang('Inbox', 'Kikasha') },
          { value: 'campaigns', label: lang('Campaigns', 'Kampeni') },
        ]}
      />
      {view.value === 'inbox' ? <Inbox /> : <CampaignList />}
    </Screen>
  );
}
