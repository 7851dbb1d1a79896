/*
 * Lets the user pick a vendor, then opens the editor to connect it or to change the profile the
 * company already has there. The catalogue and the profiles are loaded together and paired by
 * provider key, and each pair becomes one tile. The dialog closes with the chosen pair, which goes
 * straight to `openProfileEditor`.
 */
import type { DeviceProfile, FiscalProvider } from '#contract/fiscal/device.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { classNames } from '#ui/class-names.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { deviceProfiles, providerCatalogue, providerKey, serialOf } from './device-data.ts';
import { openProfileEditor } from './profile-editor.tsx';
import '#ui/display/card.css';
import './vendor-picker.css';

/**
 * An undefined `profile` means the company has none with this provider. The tile's wording and the
 * editor's choice between creating and updating both hang on that.
 */
interface Vendor {
  provider: FiscalProvider;
  profile: DeviceProfile | undefined;
}

/**
 * A profile can exist without being ready to file; only a ready one shows the connected badge with
 * its serial.
 */
function StateBadge({ profile }: { profile: DeviceProfile }) {
  if (!profile.configuredForSubmission)
    return <Badge tone="warning">{lang('◐ NEEDS SETUP', '◐ INAHITAJI KUSANIDIWA')}</Badge>;
  return <Badge tone="success">{dotted(lang('✓ CONNECTED', '✓ IMEUNGANISHWA'), serialOf(profile))}</Badge>;
}

/**
 * An existing profile decides the text before the kind of provider does, so a vendor with a
 * profile offers editing whether or not it needs an external account.
 */
function callToAction({ provider, profile }: Vendor): string {
  if (profile) return lang('Edit / update credentials →', 'Hariri / sasisha vitambulisho →');
  return provider.requiresExternalAccount
    ? lang('Connect this vendor →', 'Unganisha mtoa huduma huyu →')
    : lang('Set up →', 'Sanidi →');
}

function VendorTile({ vendor, featured, onChoose }: { vendor: Vendor; featured: boolean; onChoose: () => void }) {
  const { provider, profile } = vendor;
  return (
    <button
      type="button"
      class={classNames('card vendor-tile', profile?.configuredForSubmission && 'is-connected')}
      onClick={onChoose}
    >
      {featured && <Badge tone="accent">{lang('Recommended', 'Inapendekezwa')}</Badge>}
      <Text size="large" strong>
        {provider.displayName}
      </Text>
      <Text tone="neutral">{provider.shortDescription}</Text>
      <Row>
        <Badge>
          {provider.requiresExternalAccount
            ? lang('EXTERNAL VENDOR', 'MTOA HUDUMA WA NJE')
            : lang('DIRECT TO TRA', 'MOJA KWA MOJA TRA')}
        </Badge>
        {profile && <StateBadge profile={profile} />}
      </Row>
      <Text tone="accent" strong>
        {callToAction(vendor)}
      </Text>
    </button>
  );
}

export async function openRegisterDeviceModal(): Promise<void> {
  const read = await forDialog(Promise.all([providerCatalogue.load(), deviceProfiles.load()]));
  if (!read) return;
  const [catalogue, profiles] = read;
  // Without the profiles, a vendor that is already connected would look new, and choosing it would
  // create a second profile instead of editing the first. So a failed read stops here.
  if (!profiles.ok) return toast(failureText(profiles), 'error');
  // The order of the catalogue is kept, and its first provider becomes the recommended tile.
  // Should two profiles share a provider key, the tile opens the first of them.
  const vendors = (catalogue.ok ? catalogue.data : []).map((provider) => ({
    provider,
    profile: profiles.data.find((profile) => providerKey(profile) === provider.provider),
  }));

  const chosen = await openDialog<Vendor>((close) => (
    <Dialog
      title={lang('Connect a VFD Vendor', 'Unganisha Mtoa Huduma wa VFD')}
      description={lang('Choose how your receipts reach TRA.', 'Chagua jinsi risiti zako zinavyofika TRA.')}
    >
      {vendors.map((vendor, index) => (
        <VendorTile
          key={vendor.provider.provider}
          vendor={vendor}
          featured={index === 0}
          onChoose={() => close(vendor)}
        />
      ))}
    </Dialog>
  ));
  // The page moves to the device list only after the editor gives back a result. Leaving the
  // picker without a choice keeps the user where they were.
  if (chosen && (await openProfileEditor(chosen.provider, chosen.profile))) showSection('devices');
}
