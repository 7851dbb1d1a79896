/*
 * Shows a dialog with the steps for installing the app by hand, worded for the way this device
 * does it. `openInstallHelp` picks a list from `STEPS`, takes the name and icon from the product's
 * brand, and hands the dialog to `openDialog`, which supplies the function that closes it.
 */
import { lang } from '#core/language.ts';
import { type InstallKind, manualInstallKind } from '#core/web-app/install.ts';
import { productBrand } from '#core/web-app/product-brand.ts';
import { Button } from '#ui/actions/button.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import './install-help.css';

/**
 * Each list is a function, so `lang` runs when the dialog is drawn and not once when the module
 * loads.
 */
const STEPS = {
  'ios-share': () => [
    lang('Open this page in Safari and tap Share.', 'Fungua ukurasa huu kwenye Safari kisha gusa Share.'),
    lang('Choose “Add to Home Screen”.', 'Chagua “Add to Home Screen”.'),
    lang('Tap Add, then open the app from your home screen.', 'Gusa Add, kisha ifungue kutoka skrini ya mwanzo.'),
  ],
  'mac-safari': () => [
    lang('Open Safari’s File menu.', 'Fungua menyu ya File ya Safari.'),
    lang('Choose “Add to Dock”.', 'Chagua “Add to Dock”.'),
    lang('Click Add, then open the app from the Dock.', 'Bofya Add, kisha ifungue kutoka kwenye Dock.'),
  ],
  menu: () => [
    lang('Open the browser’s menu (⋮) in Chrome or Edge.', 'Fungua menyu ya kivinjari (⋮) kwenye Chrome au Edge.'),
    lang('Choose “Install app” or “Add to Home screen”.', 'Chagua “Install app” au “Add to Home screen”.'),
    lang('Confirm, then open the app from its new icon.', 'Thibitisha, kisha ifungue kwa ikoni yake mpya.'),
  ],
};

const HELP_ID = 'vexla-install-help';

export function openInstallHelp(kind: InstallKind | null | undefined, productId?: string): void {
  // The dialog's own id marks it as open: a second request while it is in the page does nothing,
  // even for another product.
  if (document.getElementById(HELP_ID)) return;
  // Only the three keys of `STEPS` are taken as given. Null, undefined or another kind, such as
  // `installed`, leaves the choice to `manualInstallKind`, so the lookup finds a list.
  const steps = STEPS[kind === 'ios-share' || kind === 'mac-safari' || kind === 'menu' ? kind : manualInstallKind()];
  const { title, icon } = productBrand(productId);

  void openDialog((close) => (
    <Dialog
      id={HELP_ID}
      size="small"
      title={lang(`Install ${title}`, `Sakinisha ${title}`)}
      footer={
        <Button variant="primary" onClick={() => close()}>
          {lang('Got it', 'Nimeelewa')}
        </Button>
      }
    >
      <div class="install-help-app">
        <img src={icon} alt="" width={48} height={48} />
        <p>
          {lang(
            'It opens in a window of its own, keeps you signed in and takes almost no space.',
            'Hufunguka kwenye dirisha lake, hukuweka umeingia na haichukui nafasi kubwa.',
          )}
        </p>
      </div>
      <ol class="install-help-steps">
        {steps().map((step) => (
          <li>{step}</li>
        ))}
      </ol>
    </Dialog>
  ));
}
