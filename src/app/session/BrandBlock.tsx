import { Cable } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

export function BrandBlock() {
  const { t } = useTexts();
  return (
    <p className="brand-block">
      <Cable size={32} aria-hidden />
      <span>
        <strong>{t('brand')}</strong>
        <small>{t('brandSub')}</small>
      </span>
    </p>
  );
}
