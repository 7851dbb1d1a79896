/*
 * Shows a person's photo with buttons to add, change or remove it. The picture is not kept here: a
 * new one goes to `onChange`, and the display follows once the caller passes a new `photoUrl`.
 */
import { Camera } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row } from '#ui/screen/layout.tsx';

async function takePhoto(): Promise<string | undefined> {
  // The capture tool is loaded on demand. A failed load becomes undefined, which raises the toast
  // and then yields no photo.
  const tool = await import('#widgets/photo-capture/photo-capture.tsx').catch(() => undefined);
  if (!tool) toast(lang('Photo tool unavailable', 'Zana ya picha haipatikani'), 'error');
  return tool?.capturePhoto({ title: lang('Employee photo', 'Picha ya mfanyakazi') });
}

interface EmployeePhotoProps {
  name: string;
  photoUrl: string | undefined;
  /** Gets the new picture's data URL, or empty text when the picture is removed. */
  onChange: (photoUrl: string) => unknown;
}

export function EmployeePhoto({ name, photoUrl, onChange }: EmployeePhotoProps) {
  async function change() {
    const photo = await takePhoto();
    // Stop when there is no photo, since passing on empty text would mean removing the current
    // one.
    if (photo) await onChange(photo);
  }

  return (
    <Row>
      <Avatar name={name} src={photoUrl} size="large" />
      <Button size="small" icon={Camera} onClick={change}>
        {photoUrl ? lang('Change photo', 'Badilisha picha') : lang('Add photo', 'Weka picha')}
      </Button>
      {photoUrl && (
        <Button id="emp-photo-remove" size="small" variant="ghost" onClick={() => onChange('')}>
          {WORDS.remove()}
        </Button>
      )}
    </Row>
  );
}
