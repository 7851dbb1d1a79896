/*
 * Titles an empty screen after whichever section is active.
 */
import { activeSection } from '#core/page-navigation.ts';
import { Screen } from '#ui/screen/screen.tsx';

export function View() {
  return <Screen title={`Section ${activeSection.value}`} />;
}
