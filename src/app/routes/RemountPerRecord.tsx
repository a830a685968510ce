import { Outlet, useParams } from 'react-router';

/**
 * Remounts a screen when it shows another record, so that no input or opened section carries over to that record. In
 * fact it remounts at each change of the path: the parameter `*` of the outermost route contains the whole path.
 */
export function RemountPerRecord() {
  const { section, step, ...ids } = useParams();
  return <Outlet key={Object.values(ids).join('/')} />;
}
