// Files that Metro copies beside the bundle; the value is their address.
declare module '*.wasm' {
  const address: string;
  export default address;
}
