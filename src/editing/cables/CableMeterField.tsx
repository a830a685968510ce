import { Ruler } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CableFigures } from './CableFigures.tsx';
import { CableMeterDialog, type CableMeterValues } from './CableMeterDialog.tsx';
import { type MeteredCableEnd, nameFarEnd } from './cableEnds.ts';

type Props<End extends MeteredCableEnd> = Pick<CableMeterValues<End>, 'name' | 'ends' | 'onSave'> &
  Partial<CableMeterValues<End>> & {
    /** Further facts about the cable; by default, the name of the object at its other end. */
    readonly about?: string;
  };

/** Shows the markers and the drum of a cable, with a dialog that records these and the labels at both ends. */
export function CableMeterField<End extends MeteredCableEnd>(props: Props<End>) {
  const { name, ends, about = nameFarEnd(ends), disabled = false, drums = [] } = props;
  const { rezizCount = null, currentDrumId = null, onSave } = props;
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const drum = drums.find(({ id }) => id === currentDrumId);
  const facts = [about, drum && `${drum.drumNumber} (${drum.rezizCount}F)`].filter(Boolean).join(' · ');

  return (
    <div className="cable-meter">
      <CableFigures name={name} ends={ends} about={facts} />
      <IconButton
        icon={Ruler}
        label={`${t('edit')}: ${name}`}
        disabled={disabled || ends.length === 0}
        onPress={() => setIsOpen(true)}
      />
      {isOpen && (
        <CableMeterDialog
          name={name}
          ends={ends}
          disabled={disabled}
          drums={drums}
          rezizCount={rezizCount}
          currentDrumId={currentDrumId}
          onSave={onSave}
          onClose={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}
