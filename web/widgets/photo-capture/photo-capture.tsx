/*
 * Opens a dialog that takes a picture with the camera or from the gallery and resolves with it as
 * a data URL. While no photo is held, the hook runs a camera stream into the video element.
 * Holding one ends the stream and shows the still picture, and retaking drops it and starts a new
 * stream. Both sources pass through the downscaling helpers before they become the held photo.
 */
import { Camera, Images, SwitchCamera } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { resizeFile, toDataUrl } from './downscale.ts';
import './photo-capture.css';

interface PhotoCaptureOptions {
  title: string;
  /** The colour of the frame, when not the company's own. */
  brand?: string;
  onCapture?: (dataUrl: string) => void;
}

/**
 * Only `live` shows the video. `unavailable` means the browser offers no camera interface, and
 * `blocked` stands for every rejected request, not just a refused permission.
 */
type CameraState = 'starting' | 'live' | 'unavailable' | 'blocked';

/**
 * The camera stays on until its tracks are stopped. There may be no stream yet, when the dialog
 * closes before permission is given.
 */
function stop(stream: MediaStream | undefined) {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

/** Runs the camera into a video element for as long as it is wanted. */
function useCamera(wanted: boolean, facingMode: string) {
  const video = useRef<HTMLVideoElement>(null);
  const [state, setState] = useState<CameraState>('starting');

  useEffect(() => {
    if (!wanted) return undefined;
    // Browsers leave out `mediaDevices` on pages that are not served securely. No stream was asked
    // for, so there is nothing to clean up.
    if (!navigator.mediaDevices?.getUserMedia) return setState('unavailable');
    let stream: MediaStream | undefined;
    // Each run of the effect has its own flag and stream, so a late answer to an earlier request
    // cannot disturb the camera chosen since.
    let cancelled = false;
    setState('starting');
    navigator.mediaDevices.getUserMedia({ video: { facingMode }, audio: false }).then(
      (granted) => {
        stream = granted;
        // Permission may be granted long after the dialog was closed.
        if (cancelled || !video.current) return stop(granted);
        video.current.srcObject = granted;
        setState('live');
      },
      () => cancelled || setState('blocked'),
    );
    // Runs when a photo is taken, when the camera is switched and when the dialog goes away.
    return () => {
      cancelled = true;
      stop(stream);
    };
  }, [wanted, facingMode]);

  return { video, state };
}

function PhotoCapture({ title, brand, onUse }: PhotoCaptureOptions & { onUse: (photo: string) => void }) {
  const [photo, setPhoto] = useState<string>();
  // Starts with the rear camera. `facingMode` given as a plain value is a wish, so a device with
  // just a front camera can still answer.
  const [facesUser, setFacesUser] = useState(false);
  const gallery = useRef<HTMLInputElement>(null);
  const { video, state } = useCamera(!photo, facesUser ? 'user' : 'environment');

  function takePhoto() {
    // The size is that of the video frames, not of the element on screen: 1920 by 1080 becomes
    // 1024 by 576. Without a usable size the photo stays unset and the camera runs on.
    if (video.current) setPhoto(toDataUrl(video.current, video.current.videoWidth, video.current.videoHeight));
  }

  async function takeFromGallery(input: HTMLInputElement) {
    const file = input.files?.[0];
    // Emptied so that choosing the same file again still fires a change. The file must be picked
    // out first, as this also empties the list.
    input.value = '';
    if (!file) return;
    const resized = await resizeFile(file);
    // A picture taken meanwhile is the newer choice.
    if (resized) setPhoto((taken) => taken ?? resized);
    else toast(lang('That file is not a readable picture.', 'Faili hilo si picha inayosomeka.'), 'error');
  }

  const hints = {
    starting: lang('Starting camera…', 'Inawasha kamera…'),
    unavailable: lang('Camera not available — use Gallery.', 'Kamera haipatikani — tumia Matunzio.'),
    blocked: lang('Camera blocked — use Gallery instead.', 'Kamera imezuiwa — tumia Matunzio.'),
  };

  const footer = photo ? (
    <>
      <Button onClick={() => setPhoto(undefined)}>{lang('Retake', 'Piga tena')}</Button>
      <Button variant="primary" onClick={() => onUse(photo)}>
        {lang('Use photo', 'Tumia picha')}
      </Button>
    </>
  ) : (
    <>
      <Button icon={Images} onClick={() => gallery.current?.click()}>
        {lang('Gallery', 'Matunzio')}
      </Button>
      {state === 'live' && (
        <>
          <IconButton
            icon={SwitchCamera}
            variant="secondary"
            label={lang('Switch camera', 'Badilisha kamera')}
            onClick={() => setFacesUser(!facesUser)}
          />
          <Button variant="primary" icon={Camera} onClick={takePhoto}>
            {lang('Take photo', 'Piga picha')}
          </Button>
        </>
      )}
    </>
  );

  // The video element is hidden rather than left out, because the hook needs it when the stream
  // arrives. If it were missing then, the hook would stop the stream and never become live.
  return (
    <Dialog title={title} footer={footer}>
      <div class="photo-stage" style={{ borderColor: brand }}>
        <video ref={video} hidden={Boolean(photo) || state !== 'live'} autoplay muted playsInline />
        {photo && <img src={photo} alt={title} />}
        {!photo && state !== 'live' && <p role="status">{hints[state]}</p>}
      </div>
      <input
        ref={gallery}
        hidden
        type="file"
        accept="image/*"
        onChange={(event) => takeFromGallery(event.currentTarget)}
      />
    </Dialog>
  );
}

/** A photo from the camera or the gallery, as a small JPEG data URL; nothing when the person closes it. */
export async function capturePhoto(options: PhotoCaptureOptions): Promise<string | undefined> {
  const photo = await openDialog<string>((close) => <PhotoCapture {...options} onUse={close} />);
  // The callback gets the same data URL, before the promise resolves. Closing the dialog without a
  // photo skips it.
  if (photo) options.onCapture?.(photo);
  return photo;
}

Object.assign(globalThis, { VexlaPhotoCapture: { open: capturePhoto } });
