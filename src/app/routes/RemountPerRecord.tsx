import { Outlet, useParams } from 'react-router';

/** Builds a screen anew for every record, so that nothing typed or opened for one shows up with the next. */
export function RemountPerRecord() {
  const { section, step, ...ids } = useParams();
  return <Outlet key={Object.values(ids).join('/')} />;
}
