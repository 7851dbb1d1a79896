import { Row } from '#ui/layout.tsx';
import { Segmented } from '#ui/tabs.tsx';
import { activeMode, currentPage, offeredModes } from '../current-page.ts';
import { chooseMode } from '../sections/section-navigation.ts';

export function ModeSwitch() {
  const { modes } = currentPage.value;
  if (!modes || modes.ownSwitch || offeredModes.value.length < 2) return null;
  return (
    <Row>
      <Segmented
        label={modes.label()}
        options={offeredModes.value.map(({ mode }) => ({ value: mode.id, label: mode.label(), icon: mode.icon }))}
        value={activeMode.value?.id ?? ''}
        onChange={(id) => void chooseMode(id)}
      />
    </Row>
  );
}
