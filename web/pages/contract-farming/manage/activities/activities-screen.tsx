import { flowOf } from '#contract/farming/manage/activity-flow.ts';
import { inOrder } from '#contract/in-order.ts';
import { joined } from '#core/requests/joined.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { addActivityAction } from '../actions.ts';
import { FARM_WORDS } from '../terms.ts';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { FlowList } from './flow-list.tsx';

// The latest work first; what is only planned has no date, and follows in the order of the crop calendar.
const rows = joined([farmView], () => flowOf(farmIndex()).sort((first, second) => inOrder(second.date, first.date)));

export function View() {
  return (
    <Screen title={FARM_WORDS.activities()} mainAction={addActivityAction()}>
      <WorkLogNotice />
      <FlowList source={rows} />
    </Screen>
  );
}
