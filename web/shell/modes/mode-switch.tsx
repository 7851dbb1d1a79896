import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { activeMode, currentPage, offeredModes } from '../current-page.ts';
import { chooseMode, isOnOpeningSection } from '../sections/section-navigation.ts';

export function ModeSwitch() {
  const { modes } = currentPage.value;
  if (!modes || modes.ownSwitch || offeredModes.value.length < 2) return null;
  // A phone has room for two rows above a list, so there the switch stands only where a mode opens.
  if (isPhoneLayout.value && !isOnOpeningSection.value) return null;
  return (
    <Row class="vexla-mode-switch">
      <Segmented
        label={modes.label()}
        options={offeredModes.value.map(({ mode }) => ({ value: mode.id, label: mode.label(), icon: mode.icon }))}
        value={activeMode.value?.id ?? ''}
        onChange={(id) => void chooseMode(id)}
      />
    </Row>
  );
}
