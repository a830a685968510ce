import { useTexts } from '../translations/useTexts.ts';
import type { PlanKindEntry } from './planKinds.ts';

interface Props extends Pick<PlanKindEntry<unknown>, 'errorTexts'> {
  /** The codes of the validation errors. */
  readonly errors: readonly string[];
}

/** Lists what a draft still lacks according to the server. */
export function PlanErrors({ errorTexts, errors }: Props) {
  const { tFirst } = useTexts();
  if (errors.length === 0) return null;
  return (
    <ul>
      {errors.map((code) => (
        <li key={code}>{tFirst(errorTexts.map((place) => `${place}.${code}`)) ?? code}</li>
      ))}
    </ul>
  );
}
