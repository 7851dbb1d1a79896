/*
 * Supplies the page's sync and issue actions and the button for VFD vendors, whose wording follows
 * the connected devices.
 */
import { RefreshCw } from 'lucide-preact';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { classNames } from '#ui/class-names.ts';
import { connectedProfiles, deviceProfiles, providerName } from './devices/device-data.ts';
import './page-buttons.css';

/**
 * Built on each call, so the label is in the language of that moment.
 */
export function syncAction(): Action {
  return {
    label: lang('Sync with TRA', 'Sawazisha na TRA'),
    icon: RefreshCw,
    run: async () => (await import('./receipts/sync-with-tra.ts')).syncWithTRA(),
  };
}

export function issueAction(): Action {
  return { label: lang('Issue Receipt', 'Toa Risiti'), run: () => runPageAction('openIssueReceiptModal') };
}

export function ConnectButton() {
  // Nothing is drawn before the profiles are loaded, so a company with a connected device is not
  // invited to connect one.
  if (!deviceProfiles.data) return null;
  const [first, ...others] = connectedProfiles(deviceProfiles.data);
  // This is 1 for an empty list too, so the label must look at the first device before it looks at
  // the count.
  const count = others.length + 1;

  function label(): string {
    if (!first) return lang('+ Connect a VFD Vendor', '+ Unganisha Mtoa Huduma wa VFD');
    if (count > 1)
      return lang(
        `✓ ${counted(count, 'vendor')} connected · Manage`,
        `✓ Watoa huduma ${count} wameunganishwa · Simamia`,
      );
    // A single device is named by its provider, while several are only counted.
    return lang(`✓ ${providerName(first)} connected · Manage`, `✓ ${providerName(first)} imeunganishwa · Simamia`);
  }

  return (
    <Button
      id="connectVfdBtn"
      class={classNames('vxmh-repeat', first && 'vfd-connected')}
      title={first && lang('Manage connected VFD vendors', 'Simamia watoa huduma wa VFD waliounganishwa')}
      onClick={() => runPageAction('openRegisterDeviceModal')}
    >
      {label()}
    </Button>
  );
}
