import type { LocationType } from '../core/contracts/enumerations.ts';
import type { Version } from '../core/contracts/fields.ts';
import { ComingScreen } from '../core/ui/ComingScreen.tsx';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kind: Capitalize<Lowercase<LocationType>>;
  readonly objectId: string;
  /** Named in the question whether to take the position. */
  readonly label: string;
  readonly version: Version;
  readonly disabled?: boolean;
  readonly onSaved?: () => void;
}

/** Takes the device's position for an object. */
export function GpsCoordinateButton(_props: Props) {
  const { t } = useTexts();
  return <ComingScreen title={t('projectMap.refineGps')} />;
}
