import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';

interface Props {
  readonly icon?: LucideIcon;
  /** Read out, and shown under the pointer. */
  readonly label: string;
  readonly disabled?: boolean;
  readonly isPressed?: boolean;
  readonly onPress: () => void;
  /** In place of an icon. */
  readonly children?: ReactNode;
}

/** A button of a toolbar that shows only a sign. */
export function IconButton({ icon: Icon, label, disabled, isPressed, onPress, children }: Props) {
  return (
    <button
      type="button"
      className="icon"
      title={label}
      aria-label={label}
      aria-pressed={isPressed}
      disabled={disabled}
      onClick={onPress}
    >
      {Icon && <Icon size={22} aria-hidden />}
      {children}
    </button>
  );
}
