import { useLocation, useNavigate } from 'react-router';
import { parentRoute } from './parentRoute.ts';

/** Returns a function that goes back in the history, or to the parent page if the app was opened at this page. */
export function useBackNavigation(): () => void {
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  return () => {
    if (hasEntryBefore()) navigate(-1);
    else navigate(parentRoute(pathname, search), { replace: true });
  };
}

/**
 * Whether the history has an earlier page of the app. The router numbers the entries that it adds, starting with 0.
 */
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
