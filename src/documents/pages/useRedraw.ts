import { useEffect, useRef, useState } from 'react';

/** Lets the user draw a new area for an existing region. */
export function useRedraw() {
  const [request, setRequest] = useState(0);
  const [isRefused, setIsRefused] = useState(false);
  const hint = useRef<HTMLDivElement>(null);
  const isOn = request > 0;
  useEffect(() => {
    if (!isOn) return;
    hint.current?.focus({ preventScroll: true });
    // The page to draw on is below the hint.
    hint.current?.scrollIntoView({ block: 'start' });
  }, [isOn]);
  return {
    isOn,
    /** For the viewer's `selectRequest`: each new number starts a selection, and 0 ends it. */
    request,
    /** Whether the last area was refused because it is on another page than the region. */
    isRefused,
    hint,
    begin() {
      setRequest(1);
      setIsRefused(false);
    },
    refuse() {
      setRequest((last) => last + 1);
      setIsRefused(true);
    },
    end: () => setRequest(0),
  };
}
