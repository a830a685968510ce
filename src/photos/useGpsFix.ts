import { useState } from 'react';
import type { GpsFix } from '../core/contracts/photos.ts';
import { captureGpsFix } from './captureGpsFix.ts';

type Measurement =
  | { readonly state: 'none' | 'measuring' | 'failed'; readonly fix: null }
  | { readonly state: 'measured'; readonly fix: GpsFix };

const NONE: Measurement = { state: 'none', fix: null };

/** The position that the user can add to a photo. */
export function useGpsFix() {
  const [measurement, setMeasurement] = useState<Measurement>(NONE);

  async function measure() {
    setMeasurement({ state: 'measuring', fix: null });
    try {
      setMeasurement({ state: 'measured', fix: await captureGpsFix() });
    } catch {
      setMeasurement({ state: 'failed', fix: null }); // Not an error: the position is optional.
    }
  }

  return { ...measurement, measure, clear: () => setMeasurement(NONE) };
}
