/*
 * Shows a gallery of interface components, one showcase at a time. The list of showcases comes
 * from the files in a folder, and the tab parameter in the address picks the one to load. The
 * controls in the header change theme, density and language, so each showcase can be seen under
 * different settings.
 */
import { useSignal, useSignalEffect } from '@preact/signals';
import { Languages, Moon } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { toggleLang } from '#core/language.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { markAppearance, storedDensity, storedTheme } from '#core/storage/appearance-storage.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import './kit-page.css';

/** Each file in `showcases/` exports a `Showcase`, and is shown at `/kit/?tab=<file name>`. */
const showcases = Object.entries(import.meta.glob<{ Showcase: ComponentType }>('./showcases/*.tsx')).map(
  ([file, load]) => {
    // Cuts the folder from the front and the extension from the end: "./showcases/date-picker.tsx"
    // gives "date-picker".
    const id = file.slice('./showcases/'.length, -'.tsx'.length);
    // For "date-picker" the title is "Date picker", as only the first letter is raised. The load
    // function is kept uncalled, so listing the showcases does not fetch their code.
    return { id, title: id.replaceAll('-', ' ').replace(/^./, (letter) => letter.toUpperCase()), load };
  },
);

const DENSITIES = [
  { value: 'compact', label: 'Compact' },
  { value: 'cozy', label: 'Cozy' },
  { value: 'roomy', label: 'Roomy' },
] as const;

function AppearanceControls() {
  const theme = useSignal(storedTheme());
  const density = useSignal(storedDensity());
  // Runs once on mounting and again when either signal changes, since it reads both. Theme and
  // density are applied together, so changing one keeps the other.
  useSignalEffect(() => markAppearance(theme.value, density.value));
  return (
    <>
      <Segmented
        label="Density"
        options={DENSITIES}
        value={density.value}
        onChange={(next) => (density.value = next)}
      />
      <IconButton icon={Languages} label="Switch language" onClick={toggleLang} />
      <IconButton
        icon={Moon}
        label="Switch theme"
        onClick={() => (theme.value = theme.value === 'dark' ? 'light' : 'dark')}
      />
    </>
  );
}

export function KitPage() {
  const asked = new URLSearchParams(location.search).get('tab');
  // A missing or unknown tab falls back to the first showcase. With an empty folder this is
  // undefined, which the loader below turns into a failure message.
  const shown = showcases.find(({ id }) => id === asked) ?? showcases[0];
  // Wraps the imported module as a successful result, so that Loaded can show its Showcase export
  // like any other resource.
  const showcase = useResource(async () => (shown ? succeed(await shown.load()) : fail('There are no showcases.')));

  return (
    <div class="kit-page">
      <nav class="kit-index" aria-label="Showcases">
        {showcases.map(({ id, title }) => (
          <a href={`?tab=${id}`} aria-current={id === shown?.id ? 'page' : undefined}>
            {title}
          </a>
        ))}
      </nav>
      <main>
        <Screen title={shown?.title ?? 'Kit'} controls={<AppearanceControls />}>
          <Loaded resource={showcase}>{({ Showcase }) => <Showcase />}</Loaded>
        </Screen>
      </main>
    </div>
  );
}
