/** Colours that go together, from the far background to the light in front. */
export interface Palette {
  readonly deep: string;
  readonly dusk: string;
  readonly mid: string;
  readonly warm: string;
  readonly light: string;
}

export const PALETTES: readonly [Palette, ...Palette[]] = [
  { deep: '#14213d', dusk: '#2f4b7c', mid: '#6a7fb5', warm: '#f4a261', light: '#ffe8cc' },
  { deep: '#1d2b2a', dusk: '#2f5d50', mid: '#6fa287', warm: '#e9c46a', light: '#fdf3d8' },
  { deep: '#2b1b3d', dusk: '#5b3a7a', mid: '#a176b8', warm: '#ff9f80', light: '#ffe5dc' },
  { deep: '#0b2e3c', dusk: '#11607a', mid: '#4fa8b8', warm: '#ffd27f', light: '#fff4dc' },
  { deep: '#3a1a24', dusk: '#7c2e41', mid: '#c45b60', warm: '#f7b267', light: '#ffeeda' },
  { deep: '#182034', dusk: '#3a4a6b', mid: '#8292ae', warm: '#e76f51', light: '#fbe4dc' },
  { deep: '#20261a', dusk: '#515b33', mid: '#95a06a', warm: '#f2b880', light: '#fbf1de' },
  { deep: '#10243a', dusk: '#285e8e', mid: '#7fb2d9', warm: '#f7c8a6', light: '#fdf2ea' },
  { deep: '#2d1f1c', dusk: '#6b4436', mid: '#b98068', warm: '#8fc1b5', light: '#eaf5f1' },
  { deep: '#1b1f3b', dusk: '#41449a', mid: '#8a8be0', warm: '#ffc3a0', light: '#fff0e6' },
];
