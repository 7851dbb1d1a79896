/** Pauses a playing video and plays a paused one: muted, where the browser refuses it with sound. */
export async function toggleVideo(video: HTMLVideoElement): Promise<void> {
  if (!video.paused) return video.pause();
  try {
    await video.play();
  } catch {
    video.muted = true;
    await video.play().catch(() => undefined);
  }
}
