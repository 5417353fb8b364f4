/*
 * Renders text in the element that belongs to its `variant`, unless `as` names another, and styles
 * it with CSS module classes and font variables. Props that it doesn't use itself go on to the
 * element.
 */
import type { ComponentPropsWithRef, CSSProperties, ElementType, Ref } from 'react';
import { classes } from './classes.ts';
import styles from './Text.module.css';

const elementOfVariant = {
  h1: 'h1',
  h2: 'h2',
  h3: 'h3',
  h4: 'h4',
  h5: 'h5',
  h6: 'h6',
  body: 'p',
  caption: 'span',
  label: 'label',
} as const;

export interface TextProps extends Omit<ComponentPropsWithRef<'p'>, 'color' | 'ref'> {
  variant?: keyof typeof elementOfVariant;
  size?: 'xs' | 'sm' | 'base' | 'lg' | 'xl' | '2xl' | '3xl' | '4xl' | '5xl' | '6xl';
  weight?: 'normal' | 'medium' | 'semibold' | 'bold';
  color?: 'default' | 'subtle' | 'muted' | 'primary' | 'danger' | 'success' | 'warning';
  as?: ElementType;
  htmlFor?: string;
  ref?: Ref<HTMLElement>;
}

export function Text({
  variant = 'body',
  size,
  weight,
  color = 'default',
  as,
  className,
  style,
  ...rest
}: TextProps) {
  const Element: ElementType = as ?? elementOfVariant[variant];
  // An absent size or weight adds no property. The caller's `style` comes last and wins: size "lg"
  // gives `var(--font-size-lg)` unless `style` has a `fontSize` of its own.
  const ownStyle: CSSProperties = {
    ...(size && { fontSize: `var(--font-size-${size})` }),
    ...(weight && { fontWeight: `var(--font-weight-${weight})` }),
    ...style,
  };
  return (
    <Element
      {...rest}
      className={classes(styles.text, styles[variant], styles[color], className)}
      style={ownStyle}
    />
  );
}
