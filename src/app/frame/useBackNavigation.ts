import { useLocation, useNavigate } from 'react-router';
import { parentRoute } from './parentRoute.ts';

/** One step back, or up to the parent when the page was opened at this very address. */
export function useBackNavigation(): () => void {
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  return () => {
    if (hasEntryBefore()) navigate(-1);
    else navigate(parentRoute(pathname, search), { replace: true });
  };
}

/** The router numbers the history entries that it makes, from 0. */
function hasEntryBefore(): boolean {
  const state: unknown = window.history.state;
  return (
    typeof state === 'object' &&
    state !== null &&
    'idx' in state &&
    typeof state.idx === 'number' &&
    state.idx > 0
  );
}
