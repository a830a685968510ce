import { useCallback, useEffect, useRef } from 'react';

/**
 * Moves the focus of keyboard users into the inspector, and back when it closes. For all users, scrolls to the top
 * of the inspector if it is below the drawing.
 */
export function useInspectorPlace(selectedId: string | undefined) {
  const place = useRef<HTMLDivElement>(null);
  const isByKey = useRef(false);
  const wayIn = useRef<HTMLElement>(null);

  const noteWayIn = useCallback(() => {
    const focused = focusedElement();
    isByKey.current = focused?.matches(':focus-visible') ?? false;
    if (!place.current?.contains(focused)) wayIn.current = isByKey.current ? focused : null;
  }, []);

  const leadBack = useCallback(() => {
    if (!place.current?.contains(focusedElement()) || !wayIn.current) return;
    // A search result that the user came from no longer exists, so focus the card of the selected node instead.
    const card = document.querySelector<HTMLElement>(`[data-node="${selectedId}"]`);
    (wayIn.current.isConnected ? wayIn.current : card)?.focus();
  }, [selectedId]);

  /** Returns the width of the drawing's part that the inspector covers. */
  const coveredWidth = useCallback(() => {
    const inspector = place.current;
    return inspector && getComputedStyle(inspector).position === 'absolute' ? inspector.offsetWidth : 0;
  }, []);

  useEffect(() => {
    if (selectedId === undefined) return;
    const head = place.current?.querySelector('button');
    if (isByKey.current) head?.focus({ preventScroll: true });
    head?.scrollIntoView({ block: 'nearest' });
  }, [selectedId]);

  return { place, coveredWidth, noteWayIn, leadBack };
}

function focusedElement(): HTMLElement | null {
  const focused = document.activeElement;
  return focused instanceof HTMLElement ? focused : null;
}
