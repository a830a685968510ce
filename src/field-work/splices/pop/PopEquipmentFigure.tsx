import { useState } from 'react';
import { useTexts } from '../../../translations/useTexts.ts';
import { EQUIPMENT_IMAGES, type EquipmentKind } from './equipmentImages.ts';

interface Props {
  readonly kind: EquipmentKind;
  readonly source?: string;
}

/** Shows which part of the equipment the current step is about. */
export function PopEquipmentFigure({ kind, source = EQUIPMENT_IMAGES[kind] }: Props) {
  const { t } = useTexts();
  const [brokenSource, setBrokenSource] = useState<string>();
  const name = t(`popVisual.images.${kind}`);
  return (
    <figure className="equipment">
      {source === '' || source === brokenSource ? (
        <div role="img" aria-label={name}>
          <b>{name}</b>
          <small>{t('popVisual.imageMissing')}</small>
        </div>
      ) : (
        <img src={source} alt={name} width={64} height={48} onError={() => setBrokenSource(source)} />
      )}
      <figcaption>{t('popVisual.illustration')}</figcaption>
    </figure>
  );
}
