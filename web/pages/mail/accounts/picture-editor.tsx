/*
 * Turns a chosen image file into a small square data URL and stores it as the picture of one
 * mailbox. The file goes from the chooser through type and size checks, is redrawn on a canvas and
 * is then posted to the server. The shared profiles change only after the server has accepted the
 * picture, so a failed save leaves the old one in place. Each failure ends in the error banner.
 */
import { Camera } from 'lucide-preact';
import { LONGEST_AVATAR_URL } from '#contract/mail/account.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { setError, setNotice } from '../session/banner.ts';
import { failWith, isSessionError, mailCall } from '../session/mail-call.ts';
import { MailboxAvatar } from './address-avatar.tsx';
import { ingestProfiles, senderNameFor } from './profiles.ts';

const SIDE = 256;
const LARGEST_FILE = 4 * 1024 * 1024;

/** The picture's centred square, as a small data URL. A PNG keeps its transparency. */
async function readAvatarFile(file: File): Promise<Result<string>> {
  // The check goes by the type the browser reports, so a file with an empty type is refused
  // whatever its name.
  if (!/^image\/(png|jpe?g)$/i.test(file.type)) return failWith('invalid_avatar_type');
  if (file.size > LARGEST_FILE) return failWith('avatar_too_large');
  const picture = await loadPicture(await readDataUrl(file));
  const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE });
  const pen = canvas.getContext('2d');
  if (!picture || !pen) return failWith('avatar_failed');

  const isPng = file.type.toLowerCase() === 'image/png';
  // JPEG has no transparency, so white is laid beneath the picture. For a PNG this fill leaves the
  // canvas as clear as it began.
  pen.fillStyle = isPng ? 'transparent' : '#ffffff';
  pen.fillRect(0, 0, SIDE, SIDE);
  // An 800 by 600 picture gives a side of 600, taken from x 100 and y 0, then scaled to 256 by
  // 256.
  const side = Math.max(1, Math.min(picture.width, picture.height));
  pen.drawImage(picture, (picture.width - side) / 2, (picture.height - side) / 2, side, side, 0, 0, SIDE, SIDE);
  const address = isPng ? canvas.toDataURL('image/png') : canvas.toDataURL('image/jpeg', 0.88);
  // The limit applies to the whole data URL, whose base64 text is about a third longer than the
  // image bytes.
  return address.length > LONGEST_AVATAR_URL ? failWith('avatar_too_large') : succeed(address);
}

async function saveMailboxAvatar(email: string, file: File): Promise<void> {
  const picture = await readAvatarFile(file);
  if (!picture.ok) return setError(picture);
  const avatarUrl = picture.data;
  const result = await mailCall('POST /mail/mailbox-profiles/avatar', { body: { email, avatarUrl } });
  if (!result.ok) return setError(isSessionError(result) ? result : 'avatar_failed');
  ingestProfiles([{ emailAddress: email, senderName: senderNameFor(email), avatarUrl }]);
  setNotice(lang('Picture saved.', 'Picha imehifadhiwa.'));
}

export function PictureEditor({ address, size }: { address: string; size?: 'large' }) {
  const label = lang(`Change the picture of ${address}`, `Badilisha picha ya ${address}`);
  return (
    <ChooseFiles
      accept="image/png,image/jpeg,.png,.jpg,.jpeg"
      onFiles={([file]) => file && saveMailboxAvatar(address, file)}
    >
      {(open) => (
        <button type="button" class="mailbox-picture" title={label} aria-label={label} onClick={open}>
          <MailboxAvatar address={address} size={size} />
          <Camera size={16} aria-hidden="true" />
        </button>
      )}
    </ChooseFiles>
  );
}
