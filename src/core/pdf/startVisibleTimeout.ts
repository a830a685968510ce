/**
 * Calls once this much time has passed in which the page was in sight: a browser draws nothing in a tab that nobody looks at.
 * Gives the way to stop.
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
