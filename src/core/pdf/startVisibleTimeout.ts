/**
 * Calls `onOver` when the page has been visible for this long without interruption, since browsers draw nothing in
 * a hidden tab. Returns a function that stops the timeout.
 */
export function startVisibleTimeout(milliseconds: number, onOver: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  function restart() {
    clearTimeout(timer);
    if (!document.hidden) timer = setTimeout(stopAndTell, milliseconds);
  }
  function stop() {
    clearTimeout(timer);
    document.removeEventListener('visibilitychange', restart);
  }
  function stopAndTell() {
    stop();
    onOver();
  }
  document.addEventListener('visibilitychange', restart);
  restart();
  return stop;
}
