import { Outlet, useLocation } from 'react-router';

/** Remounts the screen at each change of the path, so that no input or opened section carries over. */
export function RemountPerPath() {
  return <Outlet key={useLocation().pathname} />;
}
