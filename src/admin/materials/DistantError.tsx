import { useEffect, useRef } from 'react';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';

/** Tells the failure of a button that may be out of sight by now, and comes into view for it. */
export function DistantError({ error }: { readonly error: unknown }) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (error) place.current?.scrollIntoView({ block: 'center' });
  }, [error]);
  return error ? (
    <div ref={place}>
      <ErrorAlert error={error} />
    </div>
  ) : null;
}
