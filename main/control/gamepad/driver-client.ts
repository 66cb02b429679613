import { clamp } from 'es-toolkit'
import type { Controller, GamepadClient } from './controller.ts'

/** The driver's own library, as `koffi` loads it. */
export interface DriverLibrary {
  func(definition: string): (...values: unknown[]) => unknown
}

const SUCCESS = 0x20000000
/** What a controller sends: two bytes of buttons, a byte for each trigger, and two for each way of a stick. */
const REPORT_SIZE = 12
const [UP, DOWN, LEFT, RIGHT] = [1, 2, 4, 8]
const STICK = 32767
const TRIGGER = 255

const errorOf = (answer: unknown): Error | null =>
  answer === SUCCESS ? null : new Error(`The gamepad driver answered 0x${Number(answer).toString(16)}`)

const createController = (library: DriverLibrary, client: unknown): Controller => {
  const add = library.func('uint32_t vigem_target_add(void *client, void *controller)')
  // As the report is longer than a number, its address is handed over.
  const update = library.func(
    'uint32_t vigem_target_x360_update(void *client, void *controller, void *report)',
  )
  const controller = library.func('void *vigem_target_x360_alloc()')()
  const report = Buffer.alloc(REPORT_SIZE)
  const send = () => update(client, controller, Buffer.from(report))

  const press = (bit: number, isPressed: boolean) => {
    const others = report.readUInt16LE() & ~bit
    report.writeUInt16LE(isPressed ? others | bit : others)
  }
  const button = (bit: number) => ({
    setValue: (isPressed: boolean) => {
      press(bit, isPressed)
      send()
    },
  })
  const cross = (positive: number, negative: number) => ({
    setValue: (value: number) => {
      press(positive, value > 0)
      press(negative, value < 0)
      send()
    },
  })
  const trigger = (at: number) => ({
    setValue: (value: number) => {
      report.writeUInt8(Math.round(clamp(value, 0, 1) * TRIGGER), at)
      send()
    },
  })
  const stick = (at: number) => ({
    setValue: (value: number) => {
      report.writeInt16LE(Math.round(clamp(value, -1, 1) * STICK), at)
      send()
    },
  })
  return {
    connect: () => errorOf(add(client, controller)),
    resetInputs: () => {
      report.fill(0)
      send()
    },
    button: {
      START: button(0x0010),
      BACK: button(0x0020),
      LEFT_THUMB: button(0x0040),
      RIGHT_THUMB: button(0x0080),
      LEFT_SHOULDER: button(0x0100),
      RIGHT_SHOULDER: button(0x0200),
      A: button(0x1000),
      B: button(0x2000),
      X: button(0x4000),
      Y: button(0x8000),
    },
    axis: {
      leftTrigger: trigger(2),
      rightTrigger: trigger(3),
      leftX: stick(4),
      leftY: stick(6),
      rightX: stick(8),
      rightY: stick(10),
      dpadVert: cross(UP, DOWN),
      dpadHorz: cross(RIGHT, LEFT),
    },
  }
}

/** Plugs virtual controllers into this computer, by the library that belongs to their driver. */
export const openDriverClient = (library: DriverLibrary): GamepadClient => {
  const connect = library.func('uint32_t vigem_connect(void *client)')
  const client = library.func('void *vigem_alloc()')()
  return {
    connect: () => errorOf(connect(client)),
    createX360Controller: () => createController(library, client),
  }
}
