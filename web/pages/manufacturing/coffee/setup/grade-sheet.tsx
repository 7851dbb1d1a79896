/*
 * A dialog that edits the grade names of each crop in GRADED_CROPS, with one NameList for a crop.
 * Each added or removed grade goes to saveGrades at once, so there is no save step and the only
 * button in the footer is Close.
 */
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { GRADED_CROPS, gradesOf, saveGrades } from '../frame/device-lists.ts';
import { NameList } from './name-list.tsx';

function GradeSheet() {
  return (
    <Dialog
      title={lang('Manage grades', 'Simamia madaraja')}
      description={lang('These lists are kept on this device.', 'Orodha hizi huhifadhiwa kwenye kifaa hiki.')}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Stack gap="large">
        {GRADED_CROPS.map((crop) => (
          <NameList
            key={crop}
            id={`mfNew${capitalise(crop)}Grade`}
            label={capitalise(crop)}
            names={gradesOf(crop)}
            onChange={(grades) => saveGrades(crop, grades)}
            taken={lang('That grade already exists.', 'Daraja hilo tayari lipo.')}
            empty={lang('No grades yet.', 'Bado hakuna madaraja.')}
          />
        ))}
      </Stack>
    </Dialog>
  );
}

/**
 * The dialog's promise is dropped with `void`, so a caller gets nothing to wait for and cannot
 * tell from this when the sheet closes.
 */
export const openGradeSheet = () => void openDialog(() => <GradeSheet />);
