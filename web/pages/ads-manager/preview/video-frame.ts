// Desktop shells up to 0.2.50 block web videos in their own pages, but play one inside this frame.
import { toggleVideo } from './toggle-video.ts';
import { videoAddressIn } from './video-address.ts';

const video = document.querySelector('video');
const button = document.querySelector('button');
const address = videoAddressIn(location.hash);

if (video && button && address) {
  video.src = address;
  button.hidden = false;
  for (const control of [video, button]) control.addEventListener('click', () => void toggleVideo(video));
  video.addEventListener('play', () => document.body.classList.add('playing'));
  video.addEventListener('pause', () => document.body.classList.remove('playing'));
}
