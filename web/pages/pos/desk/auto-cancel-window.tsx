/*
 * Lets the shop choose after how many minutes an unpaid sale is cancelled, or turn that off. A
 * choice runs through saveAutoCancelWindow, which asks for confirmation when needed, saves, and
 * reloads the dashboard. The field shows the minutes it is given, not a choice that was declined
 * or failed to save.
 */
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { Card } from '#ui/display/card.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { vxAlert, vxConfirm } from '#ui/overlay/questions.tsx';
import { reloadDashboard } from '../report/pos-data.ts';
import { autoCancelWindowLabel } from '../sales/sale-labels.ts';

/**
 * In minutes, with 0 standing for off.
 */
const AUTO_CANCEL_WINDOWS = [0, 15, 30, 45, 60, 120, 240];

function confirmWindow(minutes: number): Promise<boolean> {
  const window = autoCancelWindowLabel(minutes);
  return vxConfirm(
    lang(
      `Cancel unpaid sales automatically after ${window}?\n\nA sale still waiting at the cash desk after that long will be cancelled by the system and has to be rung up again. Leave this off if your shop runs a queue.`,
      `Ghairi kiotomatiki mauzo yasiyolipiwa baada ya ${window}?\n\nMauzo yanayoendelea kusubiri dawatini kwa muda huo yataghairiwa na mfumo na itabidi yapigwe upya. Iache imezimwa kama duka lako lina foleni.`,
    ),
  );
}

/** Turning it off is never confirmed: that cannot cost a customer a sale. */
async function saveAutoCancelWindow(minutes: number): Promise<void> {
  // A declined question ends here, before anything is sent.
  if (minutes > 0 && !(await confirmWindow(minutes))) return;
  // Off travels as null: 0 || null gives null, while 30 is sent as 30.
  const result = await companyData.call('PUT /pos/desk-settings', { body: { autoCancelMinutes: minutes || null } });
  if (result.ok) await reloadDashboard();
  else
    await vxAlert(
      lang('Could not save the auto-cancel window: ', 'Imeshindikana kuhifadhi muda wa kughairi kiotomatiki: ') +
        failureText(result),
    );
}

/**
 * The current setting joins the fixed choices: 20 gives 0, 15, 20, 30 and so on, while 30 is
 * already there and the set keeps it once. The comparison sorts by number, as the default order is
 * textual and would put 120 before 15.
 */
export function AutoCancelWindow({ minutes }: { minutes: number }) {
  // The field is disabled while a save runs, including the time the question is open.
  const { running, run } = useSingleRun();
  // A window that was set elsewhere is shown as it is, not as the nearest of ours.
  const windows = [...new Set([...AUTO_CANCEL_WINDOWS, minutes])].toSorted((first, second) => first - second);
  const choiceLabel = (window: number) =>
    window === 0
      ? lang('Off: never cancel', 'Imezimwa: usighairi')
      : lang('After ', 'Baada ya ') + autoCancelWindowLabel(window);

  return (
    <Card>
      <SelectField
        id="autoCancelWindow"
        label={lang('Cancel waiting sales automatically', 'Ghairi kiotomatiki mauzo yanayosubiri')}
        options={windows.map((value) => ({ value, label: choiceLabel(value) }))}
        disabled={running}
        value={minutes}
        onChange={(chosen) => void run(() => saveAutoCancelWindow(chosen))}
      />
    </Card>
  );
}
